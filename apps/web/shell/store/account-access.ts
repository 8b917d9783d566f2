/*
 * Copies what the shell reports about access into the store's session, with the signed-out user
 * standing for a null account. A report whose user is shallowly equal and whose assistant
 * permission is unchanged dispatches nothing.
 */
import type { DesktopRuntime } from "@sievelab/schemas";
import { type AppStore, SIGNED_OUT_USER, sessionUpdated, shallowEqual } from "../../store/index.ts";

/** Keeps the store's user the one whom the shell has signed in. */
export function followAccount(store: AppStore, runtime: Pick<DesktopRuntime, "onAccess">): void {
  runtime.onAccess(({ account, allowAnonymousAssistantUsage }) => {
    const session = { user: account ?? SIGNED_OUT_USER, allowAnonymousAssistantUsage };
    const { user, config } = store.getState();
    const isSameUser = shallowEqual(session.user, user);
    if (isSameUser && allowAnonymousAssistantUsage === config.allowAnonymousAssistantUsage) return;
    store.dispatch(sessionUpdated(session));
  });
}
