import { configureStore } from "@reduxjs/toolkit";
import type { DesktopRuntime } from "@sievelab/schemas";
import { takeDesktopWorkspace } from "../../bridge/index.ts";
import { probeJavaScriptEngine } from "../../engines/index.ts";
import { getDesktopRuntime } from "../../page/index.ts";
import {
  type AppStore,
  appReducer,
  createStoreListeners,
  forwardSettingsToShell,
  persistSettings,
  publishSettings,
  receiveSettings,
  SIGNED_OUT_USER,
  sessionUpdated,
  shallowEqual,
} from "../../store/index.ts";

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
  const store = configureStore({
    reducer: appReducer,
    preloadedState,
    middleware: (getDefaultMiddleware) =>
      // The checks would compare the whole state on every action, texts of any size included.
      getDefaultMiddleware({
        immutableCheck: false,
        serializableCheck: false,
        actionCreatorCheck: false,
      }).prepend([...(isWorkspace ? [forwardSettingsToShell(runtime)] : []), listeners.middleware]),
    devTools: false,
  });
  if (isWorkspace) {
    receiveSettings(store, runtime);
  } else {
    persistSettings(store);
    publishSettings(store, runtime);
  }
  followAccount(store, runtime);
  return store;
}

/** Keeps the store's user the one whom the shell has signed in. */
function followAccount(store: AppStore, runtime: Pick<DesktopRuntime, "onAccess">): void {
  runtime.onAccess(({ account, allowAnonymousAssistantUsage }) => {
    const session = { user: account ?? SIGNED_OUT_USER, allowAnonymousAssistantUsage };
    const { user, config } = store.getState();
    const isSameUser = shallowEqual(session.user, user);
    if (isSameUser && allowAnonymousAssistantUsage === config.allowAnonymousAssistantUsage) return;
    store.dispatch(sessionUpdated(session));
  });
}
