import { configureStore } from "@reduxjs/toolkit";
import { setupListeners } from "@reduxjs/toolkit/query";
import { takeDesktopWorkspace } from "../../bridge/index.ts";
import { probeJavaScriptEngine } from "../../engines/index.ts";
import { getDesktopRuntime } from "../../page/index.ts";
import {
  type AppStore,
  accountApi,
  api,
  appReducer,
  createStoreListeners,
  forwardSettingsToShell,
  hasNewOwner,
  persistSettings,
  publishSettings,
  receiveSettings,
  syncSettings,
} from "../../store/index.ts";
import { followAccount } from "./follow-account.ts";

/** A tab's page edits a workspace; every other one is the shell page, which owns the settings. */
export function isDesktopWorkspace(): boolean {
  return getDesktopRuntime().bootstrap.role === "workspace";
}

/**
 * How long a window waits for the settings of who has just signed in, in milliseconds, before it is drawn
 * in the language of somebody else.
 */
const NEW_OWNER_PATIENCE = 3000;

/** Makes the one store of the page, as its role wants it, and connects it with the shell. */
export async function createPageStore(): Promise<AppStore> {
  const runtime = getDesktopRuntime();
  const isWorkspace = isDesktopWorkspace();
  if (isWorkspace) document.documentElement.dataset.desktopWorkspace = "";
  probeJavaScriptEngine();
  const preloadedState = isWorkspace ? await takeDesktopWorkspace() : undefined;
  const listeners = createStoreListeners();
  const store: AppStore = configureStore({
    reducer: appReducer,
    preloadedState,
    middleware: (getDefaultMiddleware) =>
      // The checks would compare the whole state on every action, texts of any size included.
      getDefaultMiddleware({
        immutableCheck: false,
        serializableCheck: false,
        actionCreatorCheck: false,
      })
        .prepend([...(isWorkspace ? [forwardSettingsToShell(runtime)] : []), listeners.middleware])
        .concat(api.middleware),
    devTools: false,
  });
  let takeAccountSettings: () => Promise<void> = async () => {};
  if (isWorkspace) {
    receiveSettings(store, runtime);
  } else {
    persistSettings(store);
    publishSettings(store, runtime);
    const { getSettings, saveSettings } = accountApi.endpoints;
    takeAccountSettings = syncSettings(store, listeners, {
      read: () =>
        store
          .dispatch(getSettings.initiate(undefined, { subscribe: false, forceRefetch: true }))
          .unwrap(),
      change: (body) => store.dispatch(saveSettings.initiate({ body }, { track: false })).unwrap(),
    });
    // A session may have ended while the computer was not connected.
    window.addEventListener("online", () => runtime.refreshAccess().catch(() => {}));
  }
  setupListeners(store.dispatch);
  followAccount(store, runtime, takeAccountSettings);
  if (!isWorkspace && hasNewOwner(store.getState())) {
    const patience = new Promise((resolve) => setTimeout(resolve, NEW_OWNER_PATIENCE));
    await Promise.race([takeAccountSettings().catch(() => {}), patience]);
  }
  return store;
}
