import type { DesktopRuntime } from "@sievelab/schemas";
import {
  type AppStore,
  accountApi,
  type createStoreListeners,
  hasNewOwner,
  persistSettings,
  publishSettings,
  syncSettings,
} from "../../store/index.ts";
import { followAccount } from "./follow-account.ts";

/**
 * How long a window waits for the settings of who has just signed in, in milliseconds, before it is drawn
 * in the language of somebody else.
 */
const NEW_OWNER_PATIENCE = 3000;

/** Has the shell page keep the settings for all pages, and the same in the user's account. */
export async function ownSettings(
  store: AppStore,
  listeners: ReturnType<typeof createStoreListeners>,
  runtime: DesktopRuntime,
): Promise<void> {
  persistSettings(store);
  publishSettings(store, runtime);
  const { getSettings, saveSettings } = accountApi.endpoints;
  const takeAccountSettings = syncSettings(store, listeners, {
    read: () =>
      store
        .dispatch(getSettings.initiate(undefined, { subscribe: false, forceRefetch: true }))
        .unwrap(),
    change: (body) => store.dispatch(saveSettings.initiate({ body }, { track: false })).unwrap(),
  });
  // A session may have ended while the computer was not connected.
  window.addEventListener("online", () => runtime.refreshAccess().catch(() => {}));
  followAccount(store, runtime, takeAccountSettings);
  if (!hasNewOwner(store.getState())) return;
  const patience = new Promise((resolve) => setTimeout(resolve, NEW_OWNER_PATIENCE));
  await Promise.race([takeAccountSettings().catch(() => {}), patience]);
}
