import "../ui/styles/index.css";
import { configureStore } from "@reduxjs/toolkit";
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { appEvents, toastManager } from "../page/index.ts";
import { GlobalShortcutListener, ModalLayer, useShortcutKeyHandler } from "../shortcuts/index.ts";
import { type AppStore, appReducer, type RootState } from "../store/index.ts";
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

/** Draws something as a page does, with a store of its own. */
export async function drawPage(
  content: ReactNode,
  change: (state: RootState) => Partial<RootState> = () => ({}),
): Promise<AppStore> {
  const initial = appReducer(undefined, { type: "start" });
  const store = configureStore({
    reducer: appReducer,
    preloadedState: { ...initial, ...change(initial) },
  });
  await document.fonts.ready;
  createRoot(document.getElementById("root")!).render(
    <Provider store={store}>
      <Environment>
        <TooltipProvider>
          <ToastProvider manager={toastManager}>
            {content}
            <GlobalShortcutListener />
            <ToastViewport />
          </ToastProvider>
        </TooltipProvider>
      </Environment>
    </Provider>,
  );
  appEvents.emit("initialView:ready");
  return store;
}
