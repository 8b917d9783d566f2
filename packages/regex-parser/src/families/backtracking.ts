import { ParserErrorCode } from "../frame/error-codes.ts";
import type { StateView } from "../frame/state.ts";

/** The error of a construct that needs backtracking in a pattern that is to run without it; replacements need none. */
export function backtrackingError({ env, status }: StateView): ParserErrorCode | undefined {
  return status.backtrackingDisabled && env.mode === "regex"
    ? ParserErrorCode.DOTNET_TOKEN_NON_BACKTRACKING_NOT_ALLOWED
    : undefined;
}
