import "../../ui/styles/index.css";
import type { EditorView } from "@codemirror/view";
import { configureStore } from "@reduxjs/toolkit";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { createMemoryRouter, RouterProvider } from "react-router";
import { appEvents, toastManager } from "../../page/index.ts";
import {
  appReducer,
  type RouteHandle,
  regexFlavorChanged,
  regexStringChanged,
  type Settings,
  settingsUpdated,
  useAppSelector,
} from "../../store/index.ts";
import { ToastProvider, TooltipProvider } from "../../ui/index.ts";
import { ActiveRegexInput, CurrentRegexInfoBadge } from "./index.ts";

interface InputPageOptions {
  regex?: string;
  flavor?: "pcre2" | "javascript" | "python" | "rust";
  settings?: Partial<Settings>;
}

function PatternPanel({ onCreate }: { onCreate: (view: EditorView) => void }) {
  const data = useAppSelector(({ regexEditor }) => regexEditor);
  return (
    <>
      <CurrentRegexInfoBadge />
      <ActiveRegexInput data={data} onCreate={onCreate} opensSubstitution />
    </>
  );
}

/** Shows the input of an editor route that starts with this pattern. */
export async function openInputPage({
  regex = "",
  flavor = "pcre2",
  settings = {},
}: InputPageOptions) {
  const store = configureStore({ reducer: appReducer });
  store.dispatch(settingsUpdated(settings));
  store.dispatch(regexFlavorChanged(flavor));
  store.dispatch(regexStringChanged(regex));

  const element = document.createElement("main");
  element.style.cssText = "margin: 40px; padding: 8px 0; background: var(--color-surface-field)";
  const root = createRoot(document.body.appendChild(element));
  const handle: RouteHandle = { editorMode: "match", editorRegexSource: "regex-editor" };
  let handleCreate = (_: EditorView) => {};
  const created = new Promise<EditorView>((resolve) => {
    handleCreate = resolve;
  });
  const router = createMemoryRouter([
    { path: "*", handle, element: <PatternPanel onCreate={handleCreate} /> },
  ]);
  root.render(
    <Provider store={store}>
      <ToastProvider manager={toastManager}>
        <TooltipProvider>
          <RouterProvider router={router} />
        </TooltipProvider>
      </ToastProvider>
    </Provider>,
  );
  const view = await created;
  await document.fonts.ready;
  appEvents.emit("initialView:ready");
  // The page fetches the words of its tooltips now.
  await import("../../explanation/messages/explain-token-brief.ts");
  return {
    view,
    /** What the store holds once all that was typed is written. */
    read() {
      appEvents.emit("flush:state");
      const { regex, flags, delimiter, flavor, substString } = store.getState().regexEditor;
      return { regex, flags, delimiter, flavor, substString };
    },
    getPath: () => router.state.location.pathname,
    hoverExplanation: (start: number, end: number) =>
      appEvents.emit("REGEX_TREEVIEW_LABEL_HOVER", { primary: { start, end } }),
    close() {
      root.unmount();
      element.remove();
    },
  };
}

export type InputPage = Awaited<ReturnType<typeof openInputPage>>;
