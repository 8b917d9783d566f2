import type { Revalidation, Token, TokenResult } from "../frame/tokens.ts";

/** Adds a check that runs on the token once the whole text has been read. */
export function checkAfterPass<T extends Token>(
  result: TokenResult<T>,
  check: Revalidation<T>,
): TokenResult<T> {
  return { ...result, revalidateFn: [...result.revalidateFn, check] };
}
