import { type ParserState, updateStatus } from "../../frame/state.ts";
import type { GroupToken } from "../../frame/tokens.ts";

/** Notes how many groups the alternative that ends here holds, and lets the next one number from the same start. */
export function closeBranchResetAlternative(opener: GroupToken, state: ParserState): void {
  const { captureGroupCount, numericCaptureGroupCount, namedCaptureGroupCount } =
    opener.stateData.status;
  const { status } = state;
  const { total, numeric, named } = getDefinedGroups(opener);
  opener.definedCaptureGroups = {
    total: Math.max(total, status.captureGroupCount - captureGroupCount),
    numeric: Math.max(numeric, status.numericCaptureGroupCount - numericCaptureGroupCount),
    named: Math.max(named, status.namedCaptureGroupCount - namedCaptureGroupCount),
  };
  updateStatus(state, { captureGroupCount, numericCaptureGroupCount, namedCaptureGroupCount });
}

/** Ends the last alternative. The group takes as many numbers as its widest one. */
export function endBranchReset(opener: GroupToken, state: ParserState): void {
  state.context.branchResetDepth -= 1;
  closeBranchResetAlternative(opener, state);
  const { status } = state;
  const { total, numeric, named } = getDefinedGroups(opener);
  updateStatus(state, {
    captureGroupCount: status.captureGroupCount + total,
    numericCaptureGroupCount: status.numericCaptureGroupCount + numeric,
    namedCaptureGroupCount: status.namedCaptureGroupCount + named,
  });
}

function getDefinedGroups({ definedCaptureGroups }: GroupToken) {
  return definedCaptureGroups ?? { total: 0, numeric: 0, named: 0 };
}
