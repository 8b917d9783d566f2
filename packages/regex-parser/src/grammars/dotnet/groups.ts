import { backtrackingError } from "../../families/backtracking.ts";
import {
  registerDotnetGroup,
  toNumberIfInteger,
  validateDotnetGroupName,
} from "../../families/conditionals/index.ts";
import { createGroupToken, getGroupName, groupNameError } from "../../families/groups/index.ts";
import { updateStatus } from "../../frame/state.ts";
import type { TokenContext } from "../../frame/templates.ts";
import type { GroupToken, TokenResult } from "../../frame/tokens.ts";

/** Opens an unnamed group under the next number; named groups get theirs after all of these. */
export function createDotnetCapturingGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const { state } = context;
  const groupNumber = state.status.numericCaptureGroupCount + 1;
  const result = createGroupToken("capturing", context, { groupNumber });
  registerDotnetGroup(result.token, state, groupNumber);
  return result;
}

/** Opens a named group; a name that comes again denotes the same group. */
export function createDotnetNamedGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const { state, isComplete } = context;
  const subpattern = getGroupName(context);
  const key = toNumberIfInteger(subpattern);
  const result = createGroupToken("named-capturing", context, {
    subpattern,
    // A name's number is known only when the whole pattern has been read.
    groupNumber: typeof key === "number" ? key : state.status.captureGroupCount + 1,
    allowDuplicates: true,
    error: groupNameError(subpattern, isComplete) ?? validateDotnetGroupName(subpattern),
  });
  registerDotnetGroup(result.token, state, key);
  return result;
}

/** Opens a "(" that a flag or a conditional before it keeps from capturing. */
export function createDotnetNonCapturingGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const { state } = context;
  if (state.context.suppressNextCapture && !state.flags.current.includes("n")) {
    const { suppressedCaptureGroupCount } = state.status;
    updateStatus(state, { suppressedCaptureGroupCount: suppressedCaptureGroupCount + 1 });
  }
  state.context.suppressNextCapture = false;
  return createGroupToken("non-capturing", context);
}

export function createDotnetAtomicGroupToken(context: TokenContext): TokenResult<GroupToken> {
  return createGroupToken("atomic", context, { error: backtrackingError(context.state) });
}
