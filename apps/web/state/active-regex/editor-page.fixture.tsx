import { configureStore } from "@reduxjs/toolkit";
import { useEffect } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { createMemoryRouter, RouterProvider } from "react-router";
import { type CapabilityState, useEditorCapability } from "../editor-capabilities.ts";
import { appReducer } from "../root-state.ts";
import type { RouteHandle } from "../route-handles.ts";
import { type ActiveRegexEditor, useActiveRegexEditor } from "./use-active-regex.ts";

/** What the hooks give the component; null while it is not in the page. */
let shown: { editor: ActiveRegexEditor; capability: CapabilityState } | null = null;

function Editor() {
  const editor = useActiveRegexEditor();
  const capability = useEditorCapability("format-regex");
  // After the effects of the hooks, and so once they are at work or have ended.
  useEffect(() => {
    shown = { editor, capability };
    return () => {
      shown = null;
    };
  });
  return null;
}

/** Opens an editor route; `leave` goes on to one without a pattern. */
export async function openEditorPage() {
  const handle: RouteHandle = { editorMode: "match", editorRegexSource: "regex-editor" };
  const store = configureStore({ reducer: appReducer });
  const router = createMemoryRouter([
    { path: "/", handle, Component: Editor },
    { path: "/elsewhere", element: null },
  ]);
  createRoot(document.body.appendChild(document.createElement("div"))).render(
    <Provider store={store}>
      <RouterProvider router={router} />
    </Provider>,
  );
  while (!shown) await nextFrame();
  return {
    store,
    getShown: () => shown,
    async leave() {
      await router.navigate("/elsewhere");
      while (shown) await nextFrame();
    },
  };
}

function nextFrame(): Promise<number> {
  return new Promise(requestAnimationFrame);
}
