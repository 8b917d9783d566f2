import "../ui/styles/index.css";
import { configureStore } from "@reduxjs/toolkit";
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { createMemoryRouter, Outlet, type RouteObject, RouterProvider } from "react-router";
import { appEvents, toastManager } from "../page/index.ts";
import {
  GlobalShortcutListener,
  KeyboardOwner,
  ModalLayer,
  useShortcutKeyHandler,
} from "../shortcuts/index.ts";
import { api, appReducer, type RootState, type RouteHandle } from "../store/index.ts";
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

/** What the application has around each of its pages. */
function PageAround() {
  return (
    <Environment>
      <TooltipProvider>
        <ToastProvider manager={toastManager}>
          <Outlet />
          <GlobalShortcutListener />
          <KeyboardOwner />
          <ToastViewport />
        </ToastProvider>
      </TooltipProvider>
    </Environment>
  );
}

interface PageOptions {
  element?: ReactNode;
  /** What the page's route says of it: by itself, that it edits the workspace's pattern. */
  handle?: RouteHandle;
  /** For pages with more than that one route. */
  routes?: RouteObject[];
  address?: string;
  /** Changes what the store begins with. */
  change?: (state: RootState) => Partial<RootState>;
}

/** Draws a page as the application does, with a store and a router of its own. */
export async function drawPage({
  element,
  handle = { editorMode: "match", editorRegexSource: "regex-editor" },
  routes = [{ path: "*", element, handle }],
  address = "/",
  change = () => ({}),
}: PageOptions) {
  // No host keeps keys here.
  const host = { holdKeys: () => () => {} };
  Object.assign(window, { desktopRuntime: Object.assign(host, window.desktopRuntime) });
  const initial = appReducer(undefined, { type: "start" });
  const store = configureStore({
    reducer: appReducer,
    preloadedState: { ...initial, ...change(initial) },
    middleware: (defaults) => defaults().concat(api.middleware),
  });
  const router = createMemoryRouter([{ Component: PageAround, children: routes }], {
    initialEntries: [address],
  });
  await document.fonts.ready;
  const root = createRoot(document.getElementById("root")!);
  root.render(
    <Provider store={store}>
      <RouterProvider router={router} />
    </Provider>,
  );
  appEvents.emit("initialView:ready");
  return { store, router, close: () => root.unmount() };
}
