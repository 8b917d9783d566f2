/*
 * Turns the spellings of "\g" that mean a backreference into tokens, and works out which group a
 * signed number means. gReferenceSyntax describes a spelling, gReferenceTokenizer matches it, and
 * the builder chosen by the kind of the matched form makes the token. Signed numbers are resolved
 * while the token is built, because they depend on how many groups have been counted at that
 * place. Whether the reference may stand in a lookbehind is judged by a check that the PCRE2
 * builders attach for after the pass.
 */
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
  digits,
  formReader,
  hasEmptySlot,
  identifier,
  outsideCharClass,
  type SlotSource,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { BackreferenceToken, ExtraFields, TokenResult } from "../../frame/tokens.ts";
import { checkBackreferenceInLookbehind } from "./lookbehinds.ts";

/** The number of the group that a reference means: as written, or counted from its own place when it has a sign. */
export function resolveGroupNumber(reference: string, groupCount: number): number {
  // With 3 groups counted so far, "-1" gives 3 - 1 + 1 = 3, the latest group, and "+1" gives 3 + 1
  // = 4, the next one. The extra one applies only backwards, since the latest group itself counts
  // as one step. The result may be zero, negative or too high, so callers still have to check its
  // range.
  const number = Number(reference);
  if (isIntegerString(reference, false)) return number;
  return groupCount + number + (reference.startsWith("-") ? 1 : 0);
}

/** Builds a reference that counts groups from its own place; a caller's `error` ranks above those found here. */
export function createRelativeBackreferenceToken(
  context: TokenContext,
  fields: ExtraFields<"backreference"> = {},
): TokenResult<BackreferenceToken> {
  // The slot holds digits without their sign, which is fixed text of the form, so the sign is put
  // back from the direction. Without digits, both the group number and the offset stay undefined.
  const { reference: digits, direction, error: slotError } = parseReferenceSlot(context);
  const signed = digits && `${direction === "backwards" ? "-" : "+"}${digits}`;
  const { captureGroupCount } = context.state.status;
  const reference = signed ? resolveGroupNumber(signed, captureGroupCount) : undefined;
  // Adding zero makes a plain zero of a negative one.
  const offset = signed ? Number(signed) + 0 : undefined;
  let error = fields.error ?? slotError;
  // A zero offset names no group, yet "+0" after 3 groups would resolve to the existing group 3.
  // It is reported only when no earlier error is set.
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

/**
 * The lookbehind check waits for the end of the pass because it needs the referenced group and its
 * width.
 */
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
  // The sign is fixed text outside the slot, so the slot's source must carry the direction: the
  // opening "{", "-" gives backwards, "{", "+" forwards.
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
      templateSlot(slotName, kind === "named" ? identifier : digits, { source }),
      ...(closing ? [templateLiteral(closing)] : []),
    ],
  };
}

/** Reads the forms of "\g" that refer to a group; others are calls. */
export function gReferenceTokenizer(
  syntax: readonly SyntaxTemplate<"backreference">[],
  createTokens: Record<BackreferenceToken["kind"], TokenFunction>,
): TokenizerDefinition {
  // One function serves both readers and picks the builder by the kind of the matched form;
  // without a backreference form it falls back to the numeric builder.
  const createToken: TokenFunction = (context) => {
    const kind = context.syntax?.type === "backreference" ? context.syntax.kind : undefined;
    return createTokens[kind ?? "numeric"](context);
  };
  const readNumbered = formReader(
    syntax.filter(({ kind }) => kind !== "named"),
    createToken,
  );
  const readNamed = formReader(
    syntax.filter(({ kind }) => kind === "named"),
    createToken,
  );
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer(scanner, state) {
      const start = scanner.mark();
      const form = readNumbered(scanner, state);
      // A numbered form can match with nothing in its slot, as "\g{" does before a name. Only then
      // are the names tried.
      if (!form || !hasEmptySlot(form)) return form;
      // A sign at the very end of the text, as in "\g{-", is kept as an unfinished relative
      // reference.
      if (form.syntax.kind === "relative" && scanner.eof()) return { ...form, isComplete: false };
      // The numbered attempt has moved the scanner, so the named one must start again from the
      // "\g".
      scanner.reset(start);
      const named = readNamed(scanner, state);
      // An empty name is no match either, which leaves the "\g" to another tokenizer.
      return named && !hasEmptySlot(named) ? named : undefined;
    },
  };
}

/** Reads "\g" with a number, or with a number or a name in braces. */
export function gBackreferenceTokenizer(): TokenizerDefinition {
  return gReferenceTokenizer(
    [
      gReferenceSyntax("numeric", [], "number"),
      gReferenceSyntax("relative", ["-"], "offset"),
      gReferenceSyntax("relative", ["+"], "offset"),
      gReferenceSyntax("numeric", ["{"], "number", "}"),
      gReferenceSyntax("named", ["{"], "name", "}"),
      gReferenceSyntax("relative", ["{", "-"], "offset", "}"),
      gReferenceSyntax("relative", ["{", "+"], "offset", "}"),
    ],
    {
      numeric: createPcre2NumericBackreferenceToken,
      relative: createPcre2RelativeBackreferenceToken,
      named: createPcre2NamedBackreferenceToken,
    },
  );
}
