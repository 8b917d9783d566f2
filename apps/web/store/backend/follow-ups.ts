import { t } from "@sievelab/translations";
import { forgetDeleteCodes, rememberDeleteCodes, showToast } from "../../page/index.ts";
import type { AppDispatch } from "../root-state.ts";
import type { StoreListeners } from "../store-listeners.ts";
import type { WorkspaceState } from "../workspace/workspace-state.ts";
import { getErrorStatus, PERMALINK_ACCESS_LOST, unwrapOrNull } from "./api-error.ts";
import { redosApi } from "./redos-analysis.ts";
import { workspaceApi } from "./workspace-endpoints.ts";

/** Asks anew what the user may do with the open permalink; the workspace takes the answer in. */
export async function refetchWorkspace(
  dispatch: AppDispatch,
  { fragment, version }: Pick<WorkspaceState["permalinkDetails"], "fragment" | "version">,
): Promise<void> {
  if (fragment === null || version === null) return;
  const permalink = { permalinkFragment: fragment, version };
  // An answer that is still on its way may be older than the change, and would be taken for the new one.
  await dispatch(workspaceApi.util.getRunningQueryThunk("getWorkspace", permalink));
  const request = workspaceApi.endpoints.getWorkspace.initiate(permalink, {
    subscribe: false,
    forceRefetch: true,
  });
  await unwrapOrNull(dispatch(request), PERMALINK_ACCESS_LOST);
}

/** What a page does after a request, whoever has sent it. */
export function followUpRequests({ startListening }: Pick<StoreListeners, "startListening">): void {
  const { saveWorkspace, deleteWorkspace, claimWorkspaces } = workspaceApi.endpoints;
  const { analyzeRegexRedos } = redosApi.endpoints;

  // Without an account the codes are all that can ever delete the workspace.
  startListening({
    matcher: saveWorkspace.matchFulfilled,
    effect({ payload: { permalinkFragment, version, savedToAccount, ...codes } }) {
      if (!savedToAccount) rememberDeleteCodes(permalinkFragment, version, codes);
    },
  });

  startListening({
    matcher: deleteWorkspace.matchFulfilled,
    effect({ payload: left, meta }) {
      const { permalinkFragment, version } = meta.arg.originalArgs;
      const isGone = left.length === 0;
      forgetDeleteCodes([isGone ? { permalinkFragment } : { permalinkFragment, version }]);
    },
  });

  startListening({
    matcher: claimWorkspaces.matchFulfilled,
    async effect({ payload: results }, { dispatch, getState }) {
      forgetDeleteCodes(results);
      // The claim stands, also when its effect on the open workspace cannot be shown yet.
      await refetchWorkspace(dispatch, getState().workspace.permalinkDetails).catch(() => {});
    },
  });

  // The pattern changes at every pause in typing; its status goes on saying what is told here once.
  let isFailureTold = false;
  startListening({
    matcher: analyzeRegexRedos.matchFulfilled,
    effect() {
      isFailureTold = false;
    },
  });

  startListening({
    matcher: analyzeRegexRedos.matchRejected,
    effect({ payload, meta }) {
      // One that was overtaken, or asked for twice, is missed by nobody, nor is a server that nobody has.
      if (meta.aborted || meta.condition || getErrorStatus(payload) === 503) return;
      console.error("Unable to run redos analysis", payload);
      if (!isFailureTold) showToast(t("Failed to run ReDoS analysis"), { type: "error" });
      isFailureTold = true;
    },
  });
}
