import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isIntegerString, startsWithDigit } from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import type { TemplateElement, TokenContext } from "../../frame/templates.ts";
import {
  type BackreferenceToken,
  type ExtraFields,
  findSubpatternToken,
  makeKindedTokenResult,
  type ReferenceDirection,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";
import { backtrackingError } from "../backtracking.ts";
import { checkAfterPass } from "../checks.ts";
import { defineLazyProperty } from "./lazy-property.ts";

/** What a reference's form says between its delimiters. */
export interface ReferenceSlot {
  reference: string | undefined;
  /** Of a reference relative to its own place. */
  direction: ReferenceDirection | undefined;
  error: ParserErrorCode | undefined;
}

function getSlotDirection(template: readonly TemplateElement[]): ReferenceDirection | undefined {
  const source = template.find((element) => element.type === "slot")?.source;
  return source?.type === "reference" && source.kind === "relative" ? source.direction : undefined;
}

/** Reads the reference out of the text of a token that is being built. */
export function parseReferenceSlot(context: TokenContext): ReferenceSlot {
  const { string, position, syntax, slots, isComplete } = context;
  const failure = (error: ParserErrorCode): ReferenceSlot => ({
    reference: undefined,
    direction: undefined,
    error,
  });
  if (!syntax && isComplete) return failure(ParserErrorCode.REFERENCE_SYNTAX_UNRECOGNIZED);
  const [slot] = slots;
  const reference = slot && string.slice(slot.start - position.start, slot.end - position.start);
  if (!syntax || !reference) return failure(ParserErrorCode.REFERENCE_NAME_OR_NUMBER_MISSING);
  if (!isComplete) return failure(ParserErrorCode.REFERENCE_CLOSING_DELIMITER_MISSING);
  return { reference, direction: getSlotDirection(syntax.template), error: undefined };
}

/**
 * Builds a reference to a group.
 *
 * A group that has not been opened yet is looked up when somebody first asks for it, which nothing does before the whole
 * pattern has been read.
 */
export function createBackreferenceToken(
  kind: BackreferenceToken["kind"],
  context: TokenContext,
  fields: ExtraFields<"backreference"> = {},
): TokenResult<BackreferenceToken> {
  const { state } = context;
  const referencedToken = fields.referencedToken ?? findSubpatternToken(state, fields.reference);
  const result = makeKindedTokenResult("backreference", kind, context, {
    reference: undefined,
    ...fields,
    referencedToken,
    error: fields.error ?? backtrackingError(state),
  });
  const { token } = result;
  if (!referencedToken) {
    defineLazyProperty(token, "referencedToken", () => findSubpatternToken(state, token.reference));
  }
  return result;
}

/** Builds a reference by name; a caller's `error` ranks above those found here. */
export function createNamedBackreferenceToken(
  context: TokenContext,
  fields: ExtraFields<"backreference"> = {},
): TokenResult<BackreferenceToken> {
  const { reference, error: slotError } = parseReferenceSlot(context);
  let error = fields.error ?? slotError;
  // A replacement string may refer to names that no pattern can define: they are found missing later.
  if (context.state.env.mode === "regex" && startsWithDigit(reference ?? "")) {
    error ??= ParserErrorCode.REFERENCE_NAME_STARTS_WITH_DIGIT;
  }
  return checkAfterPass(
    createBackreferenceToken("named", context, { ...fields, reference, error }),
    validateNamedBackreference,
  );
}

/** Builds a reference by number; a caller's `error` ranks above those found here. */
export function createNumericBackreferenceToken(
  context: TokenContext,
  fields: ExtraFields<"backreference"> = {},
): TokenResult<BackreferenceToken> {
  const { reference: text, error: slotError } = parseReferenceSlot(context);
  const reference = text !== undefined && isIntegerString(text) ? Number(text) : undefined;
  let error = fields.error ?? slotError;
  if (reference === undefined) error ??= ParserErrorCode.REFERENCE_NUMBER_INVALID;
  return checkAfterPass(
    createBackreferenceToken("numeric", context, { ...fields, reference, error }),
    validateNumericBackreference,
  );
}

/** After the pass: a group of that name must exist. */
function validateNamedBackreference(token: BackreferenceToken, state: ParserState): void {
  const { reference } = token;
  if (reference !== undefined && !state.tables.subpatternNames.includes(String(reference))) {
    setTokenError(token, ParserErrorCode.BACKREFERENCE_TARGET_MISSING);
  }
}

/** After the pass: the number must be that of a group. */
export function validateNumericBackreference(token: BackreferenceToken, state: ParserState): void {
  if (token.reference === undefined) return;
  const groupNumber = Number(token.reference);
  if (groupNumber >= 1 && groupNumber <= state.status.captureGroupCount) return;
  setTokenError(
    token,
    token.kind === "relative"
      ? ParserErrorCode.BACKREFERENCE_RELATIVE_OFFSET_OUT_OF_RANGE
      : ParserErrorCode.BACKREFERENCE_NUMBER_OUT_OF_RANGE,
  );
}
