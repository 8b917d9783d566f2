import { ParserErrorCode } from "../frame/error-codes.ts";
import type { StateView } from "../frame/state.ts";

/** The error of a construct that needs backtracking in a pattern that is to run without it. */
export function backtrackingError({ status }: StateView): ParserErrorCode | undefined {
  return status.backtrackingDisabled
    ? ParserErrorCode.DOTNET_TOKEN_NON_BACKTRACKING_NOT_ALLOWED
    : undefined;
}
