import type { ParserErrorCode } from "../frame/error-codes.ts";
import type { ParserState } from "../frame/state.ts";
import type { TokenContext } from "../frame/templates.ts";
import {
  type GroupToken,
  getActiveLookbehind,
  type Revalidation,
  setTokenError,
  type Token,
  type TokenResult,
} from "../frame/tokens.ts";

/** Adds a check that runs on the token once the whole text has been read. */
export function checkAfterPass<T extends Token>(
  result: TokenResult<T>,
  check: Revalidation<NoInfer<T>>,
): TokenResult<T> {
  return { ...result, revalidateFn: [...result.revalidateFn, check] };
}

/** Adds a check that runs as soon as the next token has been read; it finds that token at the end of the list. */
export function checkWithNext<T extends Token>(
  result: TokenResult<T>,
  check: Revalidation<NoInfer<T>>,
): TokenResult<T> {
  return { ...result, revalidateNextFn: [...result.revalidateNextFn, check] };
}

/** A rule for a token inside a lookbehind, applied when the whole pattern has been read. */
type LookbehindCheck<T extends Token> = (
  token: T,
  lookbehind: GroupToken,
  state: ParserState,
) => void;

/** Adds a check to a token whose innermost assertion is a lookbehind; any other result stays as it is. */
export function withLookbehindCheck<T extends Token>(
  result: TokenResult<T>,
  context: TokenContext,
  check: LookbehindCheck<NoInfer<T>>,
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
