import "../ui/styles/index.css";
import { configureStore } from "@reduxjs/toolkit";
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { MemoryRouter } from "react-router";
import { appEvents, toastManager } from "../page/index.ts";
import {
  GlobalShortcutListener,
  KeyboardOwner,
  ModalLayer,
  useShortcutKeyHandler,
} from "../shortcuts/index.ts";
import { type AppStore, api, appReducer, type RootState } from "../store/index.ts";
import {
  ToastProvider,
  ToastViewport,
  TooltipProvider,
  UiEnvironmentProvider,
} from "../ui/index.ts";

function Environment({ children }: { children: ReactNode }) {
  const onShortcutKeyDown = useShortcutKeyHandler();
  return (
    <UiEnvironmentProvider
      value={{
        platform: "WINDOWS",
        shortcutsDisabled: false,
        displayWhitespace: true,
        defaultTabBehavior: true,
        onShortcutKeyDown,
        ModalLayer,
        reloadPage() {},
      }}
    >
      {children}
    </UiEnvironmentProvider>
  );
}

/**
 * Draws something as a page does, with a store of its own. Content without a router can be given one
 * that lies around the notices too, as in the application: theirs may hold links.
 */
export async function drawPage(
  content: ReactNode,
  change: (state: RootState) => Partial<RootState> = () => ({}),
  { withRouter = false } = {},
): Promise<AppStore> {
  const initial = appReducer(undefined, { type: "start" });
  const store = configureStore({
    reducer: appReducer,
    preloadedState: { ...initial, ...change(initial) },
    middleware: (defaults) => defaults().concat(api.middleware),
  });
  const page = (
    <>
      {content}
      <GlobalShortcutListener />
      <KeyboardOwner />
      <ToastViewport />
    </>
  );
  await document.fonts.ready;
  createRoot(document.getElementById("root")!).render(
    <Provider store={store}>
      <Environment>
        <TooltipProvider>
          <ToastProvider manager={toastManager}>
            {withRouter ? <MemoryRouter>{page}</MemoryRouter> : page}
          </ToastProvider>
        </TooltipProvider>
      </Environment>
    </Provider>,
  );
  appEvents.emit("initialView:ready");
  return store;
}
