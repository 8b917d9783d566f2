import "../../ui/styles/index.css";
import { EditorView } from "@codemirror/view";
import { configureStore } from "@reduxjs/toolkit";
import type { RegexFlavor } from "@sievelab/regex-parser";
import type { CSSProperties } from "react";
import { createRoot, type Root } from "react-dom/client";
import { Provider } from "react-redux";
import { createMemoryRouter, RouterProvider } from "react-router";
import { getDefaultRegexConfig } from "../../engines/index.ts";
import { MatchInformation } from "../../match-information/index.ts";
import {
  appReducer,
  createRegexEditorState,
  createTestString,
  type RouteHandle,
  type Settings,
  settingsUpdated,
  useAppSelector,
  useRegexInputParser,
} from "../../store/index.ts";
import { MetaList, SectionHeading, TooltipProvider } from "../../ui/index.ts";
import { MatchStatusBar } from "./panel/match-status-bar.tsx";
import { TestStringsPanel } from "./panel/test-strings-panel.tsx";

interface MatchesPageOptions {
  regex: string;
  texts: string[];
  flags?: string;
  flavor?: RegexFlavor;
  settings?: Partial<Settings>;
}

const mainStyle: CSSProperties = {
  display: "flex",
  flex: 1.6,
  flexDirection: "column",
  minWidth: 0,
  background: "var(--color-surface-field)",
};

function Page() {
  const { result } = useRegexInputParser(useAppSelector(({ regexEditor }) => regexEditor));
  return (
    <div style={{ display: "flex", height: "100vh", gap: 2 }}>
      <main style={mainStyle}>
        <MetaList wrap={false}>
          <MatchStatusBar />
        </MetaList>
        <TestStringsPanel regexData={result} readOnly={false} />
      </main>
      <aside style={{ display: "flex", flex: 1, flexDirection: "column", minWidth: 0 }}>
        <SectionHeading text="Match Information" />
        <MatchInformation />
      </aside>
    </div>
  );
}

function createContent({ regex, texts, flags = "g", flavor = "pcre2" }: MatchesPageOptions) {
  return createRegexEditorState({
    regex,
    configuration: { ...getDefaultRegexConfig(flavor), flags },
    testStrings: texts.map(createTestString),
  });
}

let root: Root | undefined;

/** Shows the test strings of a workspace with all that tells of their matches; anew at each call. */
export async function openMatchesPage(options: MatchesPageOptions) {
  const handle: RouteHandle = { editorMode: "match", editorRegexSource: "regex-editor" };
  const store = configureStore({
    reducer: appReducer,
    preloadedState: {
      ...appReducer(undefined, { type: "start" }),
      regexEditor: createContent(options),
    },
    // They walk through every text.
    middleware: (defaults) => defaults({ immutableCheck: false, serializableCheck: false }),
  });
  store.dispatch(settingsUpdated(options.settings ?? {}));
  const router = createMemoryRouter([{ path: "/", handle, Component: Page }]);
  await document.fonts.ready;
  root?.unmount();
  root = createRoot(document.getElementById("root")!);
  root.render(
    <Provider store={store}>
      <TooltipProvider>
        <RouterProvider router={router} />
      </TooltipProvider>
    </Provider>,
  );
  const view = await waitForEditor();
  return { store, view };
}

async function waitForEditor(): Promise<EditorView> {
  while (true) {
    const element = document.querySelector<HTMLElement>(".cm-editor");
    const view = element && EditorView.findFromDOM(element);
    if (view) return view;
    await new Promise(requestAnimationFrame);
  }
}
