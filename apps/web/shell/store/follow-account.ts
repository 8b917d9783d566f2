import type { AccountAccess, DesktopRuntime } from "@sievelab/schemas";
import { appEvents } from "../../page/index.ts";
import {
  type AppStore,
  api,
  refetchWorkspace,
  SIGNED_OUT_USER,
  sessionUpdated,
  shallowEqual,
} from "../../store/index.ts";

/**
 * Keeps the store's user the one whom the shell has signed in. Only the shell page, which owns the
 * settings, has any to take from the account.
 */
export function followAccount(
  store: AppStore,
  { onAccess }: Pick<DesktopRuntime, "onAccess">,
  takeAccountSettings = async () => {},
): void {
  const { dispatch, getState } = store;
  // The backend may have to start first, in the process that is about to show the window.
  const isReady = new Promise<void>((resolve) => {
    appEvents.once("initialView:ready", () => resolve());
  });

  /** Nothing that another user was allowed to see stays, and what is open is asked for anew. */
  async function changeUser(): Promise<void> {
    dispatch(api.util.resetApiState());
    await isReady;
    const results = await Promise.allSettled([
      refetchWorkspace(dispatch, getState().workspace.permalinkDetails),
      takeAccountSettings(),
    ]);
    const failure = results.find((result) => result.status === "rejected");
    if (failure) console.warn("Unable to refresh desktop session data", failure.reason);
  }

  onAccess(({ account, allowAnonymousAssistantUsage }: AccountAccess) => {
    const session = { user: account ?? SIGNED_OUT_USER, allowAnonymousAssistantUsage };
    const { user, config } = getState();
    const isSameUser = shallowEqual(session.user, user);
    if (isSameUser && allowAnonymousAssistantUsage === config.allowAnonymousAssistantUsage) return;
    dispatch(sessionUpdated(session));
    if (!isSameUser) void changeUser();
  });
}
