import { checkAfterPass, withLookbehindCheck } from "../../families/checks.ts";
import { createLookaroundToken } from "../../families/groups/index.ts";
import { createShorthandToken } from "../../families/meta-tokens.ts";
import { createQuantifierToken } from "../../families/quantifiers.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { codeUnitsSplitCharacters } from "../../frame/flavors.ts";
import type { ParserState, StateView } from "../../frame/state.ts";
import type { TokenContext } from "../../frame/templates.ts";
import {
  type BackreferenceToken,
  type GroupToken,
  isLookahead,
  type LookaroundKind,
  type MetaToken,
  type QuantifierToken,
  type ShorthandClass,
  type SubroutineToken,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { referenceReachesLookbehind } from "./cyclic-references.ts";

const MAX_QUANTIFIER_BOUND = 65_535;

function getWidthLimit(state: StateView): number {
  return state.env.featureFlags.maxVariableLengthLookbehind ?? 0;
}

/** Opens a lookbehind that the engine must be able to step back over. */
export function createPcre2LookbehindToken(
  kind: LookaroundKind,
  context: TokenContext,
): TokenResult<GroupToken> {
  return checkAfterPass(createLookaroundToken(kind, context), checkLookbehindWidth);
}

/** After the pass: every alternative must have a fixed width, or a greatest one within the limit. */
function checkLookbehindWidth(lookbehind: GroupToken, state: ParserState): void {
  for (const alternative of lookbehind.children ?? []) {
    setTokenError(lookbehind, findWidthError(alternative, getWidthLimit(state)));
  }
}

function findWidthError(alternative: Token, limit: number): ParserErrorCode | undefined {
  const { minMatchLength: min, maxMatchLength: max, isStructurallyLimited, taint } = alternative;
  if (taint.has("returned-captures") || min === undefined || max === undefined) {
    return ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH;
  }
  if (min === max && isStructurallyLimited) return undefined;
  if (limit === 0) return ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH;
  return isStructurallyLimited && max <= limit
    ? undefined
    : ParserErrorCode.PCRE2_LOOKBEHIND_MAX_LENGTH_EXCEEDED;
}

/** Builds a quantifier, which flag U turns lazy. */
export function createPcre2QuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  return withLookbehindCheck(createPcreQuantifier(context), context, checkQuantifierInLookbehind);
}

/** The quantifier that both library generations share, without their rules for lookbehinds. */
export function createPcreQuantifier(context: TokenContext): TokenResult<QuantifierToken> {
  return createQuantifierToken(context, {
    defaultLazy: context.state.flags.current.includes("U"),
    maxValue: MAX_QUANTIFIER_BOUND,
  });
}

/** After the pass, on a quantifier in a lookbehind: without a bound it needs a fixed width to repeat. */
function checkQuantifierInLookbehind(quantifier: QuantifierToken): void {
  const { quantifiedToken: target, to } = quantifier;
  if (!target || Number.isFinite(to)) return;
  if (target.maxMatchLength === 0 && !isLookahead(target)) {
    setTokenError(quantifier, ParserErrorCode.PCRE_QUANTIFIER_LOOKBEHIND_UNBOUNDED_ZERO_WIDTH);
  } else if (target.matchLength === undefined) {
    setTokenError(quantifier, ParserErrorCode.QUANTIFIER_LOOKBEHIND_VARIABLE_WIDTH);
  }
}

/** Whether a shorthand class may stand where the state is. */
export function pcre2ShorthandPreflight(letter: string, state: StateView): boolean {
  if (!state.context.hasActiveLookbehind) return true;
  return letter !== "R" && (letter !== "C" || !codeUnitsSplitCharacters(state));
}

const shorthandErrors: Partial<Record<ShorthandClass, ParserErrorCode>> = {
  "line-break": ParserErrorCode.PCRE2_META_LINE_BREAK_LOOKBEHIND_NOT_ALLOWED,
  "code-unit": ParserErrorCode.PCRE_META_CODE_UNIT_LOOKBEHIND_NOT_ALLOWED,
};

/** Builds the token of a shorthand class; in a lookbehind some are errors. */
export function createPcre2ShorthandToken(context: TokenContext): TokenResult<MetaToken> {
  const result = createShorthandToken(context);
  const { shorthandClass } = result.token;
  if (context.syntaxResult === "error" && shorthandClass) {
    setTokenError(result.token, shorthandErrors[shorthandClass]);
  }
  return result;
}

/** After the pass, on a backreference in a lookbehind: the engine must know how far to step back. */
export function checkBackreferenceInLookbehind(
  token: BackreferenceToken,
  lookbehind: GroupToken,
  state: ParserState,
): void {
  if (token.reference === undefined || !token.referencedToken) return;
  setTokenError(token, findBackreferenceError(token, lookbehind, state));
}

function findBackreferenceError(
  token: BackreferenceToken,
  lookbehind: GroupToken,
  state: ParserState,
): ParserErrorCode | undefined {
  if (state.status.branchResetGroupCount > 0) {
    return ParserErrorCode.PCRE2_BACKREFERENCE_LOOKBEHIND_BRANCH_RESET_NOT_ALLOWED;
  }
  if (splitsCharacters(token)) return ParserErrorCode.PCRE_META_CODE_UNIT_LOOKBEHIND_NOT_ALLOWED;
  if (token.taint.has("duplicate-name-backreference")) {
    return ParserErrorCode.PCRE2_BACKREFERENCE_LOOKBEHIND_DUPLICATE_NAME_NOT_ALLOWED;
  }
  return findReferenceError(token, lookbehind, state);
}

/** After the pass, on a call in a lookbehind: the engine must know how far to step back. */
export function checkSubroutineInLookbehind(
  token: SubroutineToken,
  lookbehind: GroupToken,
  state: ParserState,
): void {
  setTokenError(token, findSubroutineError(token, lookbehind, state));
}

function findSubroutineError(
  token: SubroutineToken,
  lookbehind: GroupToken,
  state: ParserState,
): ParserErrorCode | undefined {
  const { taint } = token;
  if (taint.has("backreference") && state.status.branchResetGroupCount > 0) {
    return ParserErrorCode.PCRE2_BACKREFERENCE_LOOKBEHIND_BRANCH_RESET_NOT_ALLOWED;
  }
  if (taint.has("duplicate-name-backreference")) {
    return ParserErrorCode.PCRE2_BACKREFERENCE_LOOKBEHIND_DUPLICATE_NAME_NOT_ALLOWED;
  }
  const referenceError = findReferenceError(token, lookbehind, state);
  if (referenceError) return referenceError;
  if (taint.has("grapheme")) return ParserErrorCode.PCRE_META_GRAPHEME_LOOKBEHIND_NOT_ALLOWED;
  return splitsCharacters(token)
    ? ParserErrorCode.PCRE_META_CODE_UNIT_LOOKBEHIND_NOT_ALLOWED
    : undefined;
}

function findReferenceError(
  token: BackreferenceToken | SubroutineToken,
  lookbehind: GroupToken,
  state: ParserState,
): ParserErrorCode | undefined {
  if (referenceReachesLookbehind(token, lookbehind, state)) {
    return ParserErrorCode.REFERENCE_LOOKBEHIND_CYCLIC;
  }
  return getWidthLimit(state) === 0 && token.matchLength === undefined
    ? ParserErrorCode.REFERENCE_LOOKBEHIND_VARIABLE_WIDTH
    : undefined;
}

/** Whether a reference leads to an escape for a single code unit where that can split a character. */
export function splitsCharacters(token: BackreferenceToken | SubroutineToken): boolean {
  return token.taint.has("code-unit") && codeUnitsSplitCharacters(token.stateData);
}

/** After the pass, on a call inside an assertion: the called group must not move the start of the match. */
export function checkSubroutineMatchReset(token: SubroutineToken): void {
  if (token.taint.has("match-reset")) {
    setTokenError(token, ParserErrorCode.PCRE_META_KEEP_LOOKAROUND_NOT_ALLOWED);
  }
}
