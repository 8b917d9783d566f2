import { checkAfterPass } from "../../families/after-pass.ts";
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
  getActiveLookbehind,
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

const maxQuantifierBound = 65_535;

/** A rule for a token inside a lookbehind, applied when the whole pattern has been read. */
export type LookbehindCheck<T extends Token> = (
  token: T,
  lookbehind: GroupToken,
  state: ParserState,
) => void;

/** Adds a check to a token whose innermost assertion is a lookbehind; any other result stays as it is. */
export function withLookbehindCheck<T extends Token>(
  result: TokenResult<T>,
  context: TokenContext,
  check: LookbehindCheck<T>,
): TokenResult<T> {
  const lookbehind = getActiveLookbehind(context.state);
  if (!lookbehind) return result;
  return checkAfterPass(result, (token, state) => check(token, lookbehind, state));
}

/** Reports a token whose innermost assertion is a lookbehind. */
export function withLookbehindError<T extends Token>(
  result: TokenResult<T>,
  context: TokenContext,
  error: ParserErrorCode,
): TokenResult<T> {
  return withLookbehindCheck(result, context, (token) => setTokenError(token, error));
}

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
export function checkLookbehindWidth(lookbehind: GroupToken, state: ParserState): void {
  const limit = getWidthLimit(state);
  for (const alternative of lookbehind.children ?? []) {
    const { minMatchLength: min, maxMatchLength: max, isStructurallyLimited } = alternative;
    if (alternative.taint.has("returned-captures") || min === undefined || max === undefined) {
      setTokenError(lookbehind, ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH);
      return;
    }
    if (min === max && isStructurallyLimited) continue;
    if (limit === 0) {
      setTokenError(lookbehind, ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH);
      return;
    }
    if (!isStructurallyLimited || max > limit) {
      setTokenError(lookbehind, ParserErrorCode.PCRE2_LOOKBEHIND_MAX_LENGTH_EXCEEDED);
      return;
    }
  }
}

/** Builds a quantifier, which flag U turns lazy. */
export function createPcre2QuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  return withLookbehindCheck(createPcreQuantifier(context), context, checkQuantifierInLookbehind);
}

/** The quantifier that both library generations share, without their rules for lookbehinds. */
export function createPcreQuantifier(context: TokenContext): TokenResult<QuantifierToken> {
  return createQuantifierToken(context, {
    defaultLazy: context.state.flags.current.includes("U"),
    maxValue: maxQuantifierBound,
  });
}

export function checkQuantifierInLookbehind(quantifier: QuantifierToken): void {
  const { error, quantifiedToken: target, to } = quantifier;
  if (error || !target || Number.isFinite(to)) return;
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

export function createPcre2ShorthandToken(context: TokenContext): TokenResult<MetaToken> {
  const result = createShorthandToken(context);
  const { shorthandClass } = result.token;
  if (context.syntaxResult === "error" && shorthandClass) {
    setTokenError(result.token, shorthandErrors[shorthandClass]);
  }
  return result;
}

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

/** Whether a reference inside a lookbehind leads back to that lookbehind. */
export function referenceReachesLookbehind(
  token: BackreferenceToken | SubroutineToken,
  lookbehind: GroupToken,
  state: ParserState,
): boolean {
  // A call of the whole pattern calls the lookbehind with it.
  if (token.kind === "pattern") return true;
  const { referencedToken } = token;
  return referencedToken !== undefined && reachesToken(referencedToken, lookbehind, state);
}

/** What can be entered from a token: itself, and every group that references from there lead to. */
type Entries = ReadonlySet<Token> | "whole-pattern";

/** What the searches of one parse share. */
interface Searches {
  known: Map<Token, Entries>;
  stepsLeft: number;
}

/**
 * How far all searches of a parse may go together.
 *
 * Thousands of groups that call each other would take minutes. What has not been found by then is left to the engine,
 * which gives up on such lookbehinds much earlier.
 */
const maxSteps = 200_000;

const searchesByParse = new WeakMap<ParserState, Searches>();

/** Whether a token contains another one, or refers to something that does; for patterns read to their end. */
export function reachesToken(start: Token, target: Token, state: ParserState): boolean {
  const searches = searchesByParse.get(state) ?? { known: new Map(), stepsLeft: maxSteps };
  searchesByParse.set(state, searches);
  const entries = searches.known.get(start) ?? findEntries(start, searches);
  searches.known.set(start, entries);
  if (entries === "whole-pattern") return true;
  let container: Token | undefined = target;
  while (container && searches.stepsLeft-- > 0) {
    if (entries.has(container)) return true;
    container = container.parent;
  }
  return false;
}

function findEntries(start: Token, searches: Searches): Entries {
  const entries = new Set([start]);
  const visited = new Set<Token>();
  const stack = [start];
  for (let token = stack.pop(); token && searches.stepsLeft-- > 0; token = stack.pop()) {
    // The engine does not follow references inside lookaheads.
    if (visited.has(token) || isLookahead(token)) continue;
    visited.add(token);
    if (token.type === "subroutine" && token.kind === "pattern") return "whole-pattern";
    if ((token.type === "backreference" || token.type === "subroutine") && token.referencedToken) {
      entries.add(token.referencedToken);
      stack.push(token.referencedToken);
    }
    if ("children" in token) for (const child of token.children ?? []) stack.push(child);
  }
  return entries;
}
