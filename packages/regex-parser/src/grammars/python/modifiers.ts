/*
 * Builds the tokens for Python's flag settings, both those for the whole pattern and those for one
 * group, and attaches their errors. The shared builders run first with duplicates allowed, so
 * "(?ii)" is no error in itself. The checks then compare the token's flags with each other, or the
 * parser's current flags, and group flags may also change that state for what follows.
 */
import {
  createInlineModifierToken,
  createModifierGroupToken,
} from "../../families/modifiers/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { resolveUnicodeConfig } from "../../frame/flags.ts";
import type { TokenContext } from "../../frame/templates.ts";
import {
  type GroupToken,
  type InlineModifierToken,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";

function hasAsciiAndUnicode(flags: readonly string[]): boolean {
  return flags.includes("a") && flags.includes("u");
}

/** Changes the flags of the whole pattern, which only its first tokens may do. */
export function createPythonInlineModifierToken(
  context: TokenContext,
): TokenResult<InlineModifierToken> {
  const { state } = context;
  const previous = state.context.prevLogical;
  const result = createInlineModifierToken(context, { allowDuplicates: true });
  // An earlier modifier counts only if it was itself well placed: in "(?i)(?m)a" both are
  // accepted, while in "a(?i)(?m)" the error on the first makes the second one fail too.
  const followsModifier = previous?.type === "inline-modifier" && !previous.error;
  // Comments and ignored blanks may stand before it.
  if (previous && !followsModifier) {
    // Position is checked first, so a misplaced "(?au)" is reported for its place and not for its
    // conflict.
    setTokenError(result.token, ParserErrorCode.PYTHON_MODIFIER_POSITION_INVALID);
  } else if (hasAsciiAndUnicode(state.flags.current)) {
    setTokenError(result.token, ParserErrorCode.PYTHON_FLAG_ASCII_UNICODE_CONFLICT);
  }
  return result;
}

/** Opens a group with flags of its own, of which "a" and "u" take each other's place. */
export function createPythonModifierGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const result = createModifierGroupToken(context, { allowDuplicates: true });
  const { state } = context;
  const { onFlags = [] } = result.token;
  // For "(?u:x)" under an active "a" this is "a", and for "(?a:x)" under "u" it is "u". With
  // neither letter it is false, and the flags stay as they are.
  const replaced = onFlags.includes("u") ? "a" : onFlags.includes("a") && "u";
  if (replaced && state.flags.current.includes(replaced)) {
    state.flags.current = state.flags.current.filter((flag) => flag !== replaced);
    // The Unicode settings are derived from the flags, so they must be resolved again after the
    // removal; the overrides already in force are carried over.
    state.unicode = resolveUnicodeConfig("python", state.flags.current, state.unicode.overrides);
  }
  setTokenError(result.token, findGroupFlagError(result.token));
  return result;
}

function findGroupFlagError({
  onFlags = [],
  offFlags = [],
}: GroupToken): ParserErrorCode | undefined {
  // The first rule broken decides the error, so "(?au-a:x)" is reported as a conflict and not as a
  // removal.
  if (hasAsciiAndUnicode(onFlags)) return ParserErrorCode.PYTHON_FLAG_ASCII_UNICODE_CONFLICT;
  if (offFlags.includes("a") || offFlags.includes("u")) {
    return ParserErrorCode.PYTHON_FLAG_ASCII_UNICODE_REMOVAL_NOT_ALLOWED;
  }
  return onFlags.some((flag) => offFlags.includes(flag))
    ? ParserErrorCode.FLAG_DUPLICATE_DEFINITION
    : undefined;
}
