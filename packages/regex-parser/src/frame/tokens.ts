import type { ParserErrorCode } from "./error-codes.ts";
import type { ParserState } from "./state.ts";
import type { TokenContext } from "./templates.ts";
import type {
  AlternatorToken,
  ExtraFields,
  GroupToken,
  KindOf,
  NewTokenFields,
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

export declare function isQuantifiableType(type: TokenType, kind: Token["kind"]): boolean;
export declare function constructToken<T extends TokenType>(
  type: T,
  context: TokenContext,
  fields: NewTokenFields<T>,
  kind?: KindOf<T>,
): TokenOf<T>;
export declare function makeTokenResult<T extends TokenType>(
  type: T,
  context: TokenContext,
  fields: NewTokenFields<T>,
): TokenResult<TokenOf<T>>;
export declare function makeKindedTokenResult<T extends TokenType>(
  type: T,
  kind: KindOf<T>,
  context: TokenContext,
  fields: NewTokenFields<T>,
): TokenResult<TokenOf<T>>;
export declare function setTokenError(
  token: Token | undefined,
  code: ParserErrorCode | undefined,
): void;
export declare function relateTokens(a: Token, b: Token): void;
export declare function createAlternatorToken(
  kind: AlternatorToken["kind"],
  context: TokenContext,
  fields?: ExtraFields<"alternator">,
): TokenResult<AlternatorToken>;
export declare function createBranchResetGroupToken(context: TokenContext): TokenResult<GroupToken>;
export declare function closeBranchResetAlternative(opener: GroupToken, state: ParserState): void;
export declare function isGroupToken(token: Token | undefined): token is GroupToken;
export declare function isPositiveLookahead(token: Token): boolean;
export declare function isNegativeLookahead(token: Token): boolean;
export declare function isLookahead(token: Token): boolean;
export declare function isPositiveLookbehind(token: Token): boolean;
export declare function isNegativeLookbehind(token: Token): boolean;
export declare function isLookbehind(token: Token): boolean;
export declare function isLookaround(token: Token): boolean;
export declare function isWithinEnclosingLookbehind(token: Token, other: Token): boolean;
export declare function getActiveLookbehind(state: ParserState): GroupToken | undefined;
export declare function findSubpatternToken(
  state: ParserState,
  reference: number | string | undefined,
): GroupToken | undefined;
export declare function isValidGroupNumber(state: ParserState, number: number): boolean;
