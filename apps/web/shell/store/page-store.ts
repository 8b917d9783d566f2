import { configureStore } from "@reduxjs/toolkit";
import { setupListeners } from "@reduxjs/toolkit/query";
import { takeDesktopWorkspace } from "../../bridge/index.ts";
import { probeJavaScriptEngine } from "../../engines/index.ts";
import { getDesktopRuntime } from "../../page/index.ts";
import {
  type AppStore,
  api,
  appReducer,
  createStoreListeners,
  forwardSettingsToShell,
  receiveSettings,
} from "../../store/index.ts";
import { followAccount } from "./follow-account.ts";

/** A tab's page edits a workspace; every other one is the shell page, which owns the settings. */
export function isDesktopWorkspace(): boolean {
  return getDesktopRuntime().bootstrap.role === "workspace";
}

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
  setupListeners(store.dispatch);
  if (isWorkspace) {
    receiveSettings(store, runtime);
    followAccount(store, runtime);
  } else {
    const { ownSettings } = await import("./own-settings.ts");
    await ownSettings(store, listeners, runtime);
  }
  return store;
}
