import { configureStore } from "@reduxjs/toolkit";
import type { DesktopRuntime } from "@sievelab/schemas";
import { resolveEditorLocation } from "@sievelab/shared";
import { createMemoryRouter } from "react-router";
import { onTestFinished, vi } from "vitest";
import {
  appReducer,
  buildWorkspaceState,
  type WorkspaceSource,
  workspaceLoaded,
} from "../store/index.ts";
import { DesktopEditorBridge } from "./desktop-editor-bridge.ts";

/** An editor page without anything drawn, and with a shell that does what a test says. */
export function openTestPage(runtime: Partial<DesktopRuntime>) {
  vi.stubGlobal("window", {
    location: new URL("http://view-2.localhost/"),
    desktopRuntime: { publishWorkspace() {}, ...runtime },
  });
  onTestFinished(() => {
    vi.unstubAllGlobals();
  });
  const store = configureStore({ reducer: appReducer });
  const router = createMemoryRouter([{ path: "*", handle: { routeId: "regex" } }]);
  const bridge = new DesktopEditorBridge(store, router);

  /** Brings a workspace into the store under the page's address; a new one when left out. */
  function loadWorkspace(saved?: WorkspaceSource): void {
    const place = resolveEditorLocation(router.state.location)!;
    const { settings } = store.getState();
    const source = saved ?? { kind: "url", settings, searchParams: new URLSearchParams() };
    store.dispatch(workspaceLoaded(buildWorkspaceState(place, source)));
  }

  loadWorkspace();
  onTestFinished(bridge.observe());
  return { store, router, bridge, loadWorkspace };
}
