import type { ParserErrorCode } from "./error-codes.ts";
import { exactMatchLength, knownLength, setMatchLength } from "./match-length.ts";
import type { ParserState } from "./state.ts";
import { taintLinks } from "./taints.ts";
import type { TokenContext } from "./templates.ts";
import { TokenRecord } from "./token-record.ts";
import type {
  GroupToken,
  KindOf,
  NewTokenFields,
  SharedFields,
  Token,
  TokenOf,
  TokenType,
} from "./token-types.ts";

export type * from "./token-types.ts";

/**
 * A check that needs later text. What it returns takes the token's place.
 *
 * A method's type, so that a result for one token type fits where any result is wanted: a check only ever receives the
 * token of its own result.
 */
export type Revalidation<T extends Token = Token> = {
  // biome-ignore lint/suspicious/noConfusingVoidType: most checks return nothing at all.
  run(token: T, state: ParserState, tokens: readonly Token[]): Token | readonly Token[] | void;
}["run"];

/** What a token constructor returns to the driver. */
export interface TokenResult<T extends Token = Token> {
  token: T;
  /** Run after the whole pass. */
  revalidateFn: readonly Revalidation<T>[];
  /** Run as soon as the next token has been read. */
  revalidateNextFn: readonly Revalidation<T>[];
}

const unquantifiableTypes: ReadonlySet<TokenType> = new Set<TokenType>([
  "alternator",
  "error-token",
  "inline-modifier",
  "posix-word-boundary",
  "quantifier",
  "quantifier-modifier",
  "quantifier-multiplier",
]);

const dynamicLengthTypes: ReadonlySet<TokenType> = new Set<TokenType>([
  "alternator",
  "backreference",
  "group",
  "subroutine",
]);

/** Whether a token of this type may take its length from tokens that come later. */
export function isDynamicLengthType(type: TokenType): boolean {
  return dynamicLengthTypes.has(type);
}

/** Whether a quantifier may follow a token of this type and kind when its constructor says nothing else. */
export function isQuantifiableType(type: TokenType, kind?: Token["kind"]): boolean {
  if (type === "meta") return kind === "short-hand" || kind === "grapheme";
  return !unquantifiableTypes.has(type);
}

/**
 * Builds a token and puts it in its place: into its parent's children and as the last token of the state.
 *
 * Inside a character class every token has length 0 and takes no quantifier, whatever its fields say.
 */
export function constructToken<T extends TokenType>(
  type: T,
  context: TokenContext,
  fields: NewTokenFields<T>,
  kind?: KindOf<T>,
): TokenOf<T>;
export function constructToken(
  type: TokenType,
  context: TokenContext,
  fields: SharedFields,
  kind?: Token["kind"],
): Token {
  const { state } = context;
  const parent = state.tables.parentStack.at(-1);
  const insideClass = state.context.charClassDepth > 0;
  const record = new TokenRecord(type, kind, context, parent);
  // The type of `fields` sees to it that nothing of the type's own is missing.
  const token = Object.assign(record, fields) as unknown as Token;
  token.quantifiable = !insideClass && (fields.quantifiable ?? isQuantifiableType(type, kind));
  if (insideClass) setMatchLength(token, exactMatchLength(0));
  if (!token[knownLength] && !isDynamicLengthType(type)) {
    throw new Error(
      `Token with undefined matchLength but is not eligible for dynamic length calculation: ${type}`,
    );
  }
  if (type === "backreference" || type === "subroutine" || token.children) {
    token[taintLinks] = { isOpen: true, dependents: undefined, state };
  }

  parent?.children?.push(token);
  state.context.prevPhysical = token;
  state.context.prevLogical = token;
  return token;
}

/** Builds a token of a type without kinds, with no checks to run yet. */
export function makeTokenResult<T extends TokenType>(
  type: T,
  context: TokenContext,
  fields: NewTokenFields<T>,
): TokenResult<TokenOf<T>> {
  return withoutChecks(constructToken(type, context, fields));
}

/** Builds a token of a type with kinds, with no checks to run yet. */
export function makeKindedTokenResult<T extends TokenType>(
  type: T,
  kind: KindOf<T>,
  context: TokenContext,
  fields: NewTokenFields<T>,
): TokenResult<TokenOf<T>> {
  return withoutChecks(constructToken(type, context, fields, kind));
}

const noChecks: readonly [] = [];

function withoutChecks<T extends Token>(token: T): TokenResult<T> {
  return { token, revalidateFn: noChecks, revalidateNextFn: noChecks };
}

/**
 * Records a problem on a token, its quantifier and, for a group, the other parenthesis.
 *
 * The first error found stays.
 */
export function setTokenError(token: Token | undefined, code: ParserErrorCode | undefined): void {
  if (!token || !code || token.error) return;
  token.error = code;
  setTokenError(token.quantifier, code);
  if (token.type === "group") {
    setTokenError(token.isClosing ? token.openGroup : token.closeGroup, code);
  }
}

/** Makes two tokens belong together. */
export function relateTokens(a: Token, b: Token): void {
  // The relation is symmetric, so the shorter list tells; a group can have thousands of alternatives.
  const [shorter, other] = a.relatedTokens.length < b.relatedTokens.length ? [a, b] : [b, a];
  if (shorter.relatedTokens.includes(other)) return;
  addRelation(a, b);
  addRelation(b, a);
}

function addRelation(from: Token, to: Token): void {
  // All tokens without a relation share one list. Most get only one, and pushing it would take room for seventeen.
  if (from.relatedTokens.length === 0) from.relatedTokens = [to];
  else from.relatedTokens.push(to);
}

export function isGroupToken(token: Token | undefined): token is GroupToken {
  return token?.type === "group";
}

/** A token or a syntax template, for questions that only the kind decides. */
type TokenLike = { kind?: Token["kind"] };

function isPositiveLookahead(token: TokenLike): boolean {
  return token.kind === "positive-lookahead" || token.kind === "non-atomic-positive-lookahead";
}

function isNegativeLookahead(token: TokenLike): boolean {
  return token.kind === "negative-lookahead";
}

export function isLookahead(token: TokenLike): boolean {
  return isPositiveLookahead(token) || isNegativeLookahead(token);
}

function isPositiveLookbehind(token: TokenLike): boolean {
  return token.kind === "positive-lookbehind" || token.kind === "non-atomic-positive-lookbehind";
}

function isNegativeLookbehind(token: TokenLike): boolean {
  return token.kind === "negative-lookbehind";
}

export function isLookbehind(token: TokenLike): boolean {
  return isPositiveLookbehind(token) || isNegativeLookbehind(token);
}

/** Whether the token is the opener or the ")" of a lookahead or lookbehind. */
export function isLookaround(token: TokenLike): boolean {
  return isLookahead(token) || isLookbehind(token);
}

/** Whether one of the lookbehinds around a token also holds the start of another token. */
export function isWithinEnclosingLookbehind(token: Token, other: Token): boolean {
  const { start } = other.position;
  for (let ancestor = token.parent; ancestor; ancestor = ancestor.parent) {
    if (ancestor.type !== "group" || !isLookbehind(ancestor)) continue;
    const end = ancestor.closeGroup?.position.end ?? token.position.start;
    if (start >= ancestor.position.start && start < end) return true;
  }
  return false;
}

/** The innermost open assertion when it is a lookbehind. */
export function getActiveLookbehind(state: ParserState): GroupToken | undefined {
  const innermost = state.tables.assertionScopeStack.at(-1);
  return innermost && isLookbehind(innermost) ? innermost : undefined;
}

/** The last group opener so far that has the number or name. */
export function findSubpatternToken(
  state: ParserState,
  reference: number | string | undefined,
): GroupToken | undefined {
  if (reference === undefined) return undefined;
  const group = state.tables.tokenBySubpattern.get(reference);
  return group?.isClosing ? group.openGroup : group;
}

/** Whether the pattern has a group of that number, as far as the tables know; without tables the count decides. */
export function isValidGroupNumber(state: ParserState, number: number): boolean {
  const { subpatternByNumber } = state.tables;
  if (subpatternByNumber[number] !== undefined) return true;
  const isTableEmpty = Object.keys(subpatternByNumber).length === 0;
  return isTableEmpty && number >= 1 && number <= state.status.captureGroupCount;
}
