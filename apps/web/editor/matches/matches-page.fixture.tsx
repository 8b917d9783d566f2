import "../../ui/styles/index.css";
import { EditorView } from "@codemirror/view";
import { configureStore } from "@reduxjs/toolkit";
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import type { CSSProperties } from "react";
import { createRoot, type Root } from "react-dom/client";
import { Provider } from "react-redux";
import { createMemoryRouter, RouterProvider } from "react-router";
import { getDefaultRegexConfig, getRegexParserOptions } from "../../engines/index.ts";
import { MatchInformation } from "../../match-information/index.ts";
import {
  appReducer,
  createRegexEditorState,
  createTestString,
  type RouteHandle,
  type Settings,
  settingsUpdated,
  toRegexParseSummary,
} from "../../store/index.ts";
import { MetaList, SectionHeading, TooltipProvider } from "../../ui/index.ts";
import { MatchStatusBar } from "./panel/match-status-bar.tsx";
import { TestStringsPanel } from "./panel/test-strings-panel.tsx";
import { MatchRun } from "./running/match-run.ts";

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

function Page({ run }: { run: MatchRun }) {
  return (
    <div style={{ display: "flex", height: "100vh", gap: 2 }}>
      <main style={mainStyle}>
        <MetaList wrap={false}>
          <MatchStatusBar />
        </MetaList>
        <TestStringsPanel run={run} readOnly={false} />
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
  const run = new MatchRun();
  const { regexEditor } = store.getState();
  const parserOptions = getRegexParserOptions(regexEditor);
  run.setPattern(toRegexParseSummary(parseRegex(regexEditor.regex, parserOptions), parserOptions));
  const router = createMemoryRouter([{ path: "/", handle, element: <Page run={run} /> }]);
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
  while (!hasEnded(run)) await new Promise(requestAnimationFrame);
  const view = EditorView.findFromDOM(document.querySelector<HTMLElement>(".cm-editor")!)!;
  return { store, view };
}

/** Whether the first run over every text has. */
function hasEnded({ matches }: MatchRun): boolean {
  const found = [...matches.get().values()];
  return found.length > 0 && found.every(({ lookup }) => lookup !== null);
}
