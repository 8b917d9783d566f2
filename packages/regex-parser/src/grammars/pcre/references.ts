import {
  createBackreferenceToken,
  createNamedBackreferenceToken,
  createNumericBackreferenceToken,
  parseReferenceSlot,
  validateNumericBackreference,
} from "../../families/backreferences/index.ts";
import { checkAfterPass, withLookbehindCheck } from "../../families/checks.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isIntegerString } from "../../frame/scanner.ts";
import {
  outsideCharClass,
  type SlotSource,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { BackreferenceToken, ExtraFields, TokenResult } from "../../frame/tokens.ts";
import { checkBackreferenceInLookbehind } from "./lookbehinds.ts";

/** The number of the group that a reference means: as written, or counted from its own place when it has a sign. */
export function resolveGroupNumber(reference: string, groupCount: number): number {
  const number = Number(reference);
  if (isIntegerString(reference, false)) return number;
  return groupCount + number + (reference.startsWith("-") ? 1 : 0);
}

/** Builds a reference that counts groups from its own place; a caller's `error` ranks above those found here. */
export function createRelativeBackreferenceToken(
  context: TokenContext,
  fields: ExtraFields<"backreference"> = {},
): TokenResult<BackreferenceToken> {
  const { reference: digits, direction, error: slotError } = parseReferenceSlot(context);
  const signed = digits && `${direction === "backwards" ? "-" : "+"}${digits}`;
  const { captureGroupCount } = context.state.status;
  const reference = signed ? resolveGroupNumber(signed, captureGroupCount) : undefined;
  // Adding zero makes a plain zero of a negative one.
  const offset = signed ? Number(signed) + 0 : undefined;
  let error = fields.error ?? slotError;
  if (offset === 0) error ??= ParserErrorCode.BACKREFERENCE_RELATIVE_OFFSET_ZERO;
  return checkAfterPass(
    createBackreferenceToken("relative", context, {
      ...fields,
      reference,
      offset,
      direction,
      error,
    }),
    validateNumericBackreference,
  );
}

export function createPcre2NamedBackreferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  const result = createNamedBackreferenceToken(context);
  return withLookbehindCheck(result, context, checkBackreferenceInLookbehind);
}

export function createPcre2NumericBackreferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  const result = createNumericBackreferenceToken(context);
  return withLookbehindCheck(result, context, checkBackreferenceInLookbehind);
}

function createPcre2RelativeBackreferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  const result = createRelativeBackreferenceToken(context);
  return withLookbehindCheck(result, context, checkBackreferenceInLookbehind);
}

/** The form of a "\g" reference with fixed texts around its slot. */
export function gReferenceSyntax(
  kind: BackreferenceToken["kind"],
  opening: readonly string[],
  slotName: string,
  closing?: "}",
): SyntaxTemplate<"backreference"> {
  const source: SlotSource =
    kind === "relative"
      ? {
          type: "reference",
          kind,
          direction: opening.includes("-") ? "backwards" : "forwards",
        }
      : { type: "reference", kind };
  return {
    type: "backreference",
    kind,
    template: [
      ...["\\g", ...opening].map((text) => templateLiteral(text)),
      templateSlot(slotName, { source }),
      ...(closing ? [templateLiteral(closing)] : []),
    ],
  };
}

/** Reads "\g" with a number, or with a number or a name in braces; other forms of "\g" are calls. */
export function gBackreferenceTokenizer(): TokenizerDefinition {
  const bare = {
    "": gReferenceSyntax("numeric", [], "number"),
    "-": gReferenceSyntax("relative", ["-"], "offset"),
    "+": gReferenceSyntax("relative", ["+"], "offset"),
  };
  const braced = {
    "": gReferenceSyntax("numeric", ["{"], "number", "}"),
    "-": gReferenceSyntax("relative", ["{", "-"], "offset", "}"),
    "+": gReferenceSyntax("relative", ["{", "+"], "offset", "}"),
  };
  const named = gReferenceSyntax("named", ["{"], "name", "}");
  return {
    syntax: [bare[""], bare["-"], bare["+"], braced[""], named, braced["-"], braced["+"]],
    preflight: outsideCharClass,
    tokenizer(scanner) {
      if (!scanner.matchString("\\g")) return undefined;
      const isBraced = scanner.eatChar("{") !== undefined;
      const sign = scanner.eatChar("-") ? "-" : scanner.eatChar("+") ? "+" : "";
      const hasDigits = scanner.eatNumbers(1) !== undefined;
      if (hasDigits || (sign && scanner.eof())) {
        const isClosed = !isBraced || scanner.eatChar("}") !== undefined;
        return {
          syntax: (isBraced ? braced : bare)[sign],
          isComplete: hasDigits && isClosed,
          createToken: sign
            ? createPcre2RelativeBackreferenceToken
            : createPcre2NumericBackreferenceToken,
        };
      }
      if (!isBraced || scanner.eatIdentifierWord() === undefined) return undefined;
      const isComplete = scanner.eatChar("}") !== undefined;
      return { syntax: named, isComplete, createToken: createPcre2NamedBackreferenceToken };
    },
  };
}
