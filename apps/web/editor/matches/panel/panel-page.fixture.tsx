/*
 * Builds a page around the match panel without the rest of the app: a store filled from the given
 * options, a router held in memory and the providers that the components draw on. The state is
 * complete before React renders for the first time, and the caller gets the store to drive the
 * page afterwards.
 */
import "../../../ui/styles/index.css";
import { configureStore } from "@reduxjs/toolkit";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { createMemoryRouter, RouterProvider } from "react-router";
import { MatchInformation } from "../../../explanation/index.ts";
import {
  appReducer,
  createRegexEditorState,
  createTestString,
  type RouteHandle,
  type Settings,
  settingsUpdated,
  useAppSelector,
  useRegexInputParser,
} from "../../../state/index.ts";
import { MetaList, SectionHeading, TooltipProvider } from "../../../ui/index.ts";
import { MatchStatusBar } from "./match-status-bar.tsx";
import { TestStringsPanel } from "./test-strings-panel.tsx";

interface PanelPageOptions {
  regex: string;
  texts: string[];
  flags?: string;
  settings?: Partial<Settings>;
}

function Page() {
  const { result } = useRegexInputParser(useAppSelector(({ regexEditor }) => regexEditor));
  return (
    <div style={{ display: "flex", height: "100vh", gap: 2 }}>
      <main style={{ display: "flex", flex: 1.6, flexDirection: "column", minWidth: 0 }}>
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

/** Shows the test strings of a workspace with all that tells of their matches. */
export async function openPanelPage({
  regex,
  texts,
  flags = "g",
  settings = {},
}: PanelPageOptions) {
  const handle: RouteHandle = { editorMode: "match", editorRegexSource: "regex-editor" };
  const regexEditor = createRegexEditorState({
    regex,
    configuration: { flavor: "pcre2", flags, delimiter: "/" },
    testStrings: texts.map(createTestString),
  });
  // Running the reducer on an undefined state gives the initial value of each slice, of which only
  // `regexEditor` is then replaced.
  const store = configureStore({
    reducer: appReducer,
    preloadedState: { ...appReducer(undefined, { type: "start" }), regexEditor },
    // Both checks of Redux Toolkit walk through the state around each action, which takes longer
    // the larger the texts are.
    middleware: (defaults) => defaults({ immutableCheck: false, serializableCheck: false }),
  });
  // Dispatched before the first render, so that nothing is drawn with the default settings first.
  store.dispatch(settingsUpdated(settings));
  const router = createMemoryRouter([{ path: "/", handle, Component: Page }]);
  // Waits for fonts that are already loading; those first asked for by the render below are not
  // covered.
  await document.fonts.ready;
  createRoot(document.getElementById("root")!).render(
    <Provider store={store}>
      <TooltipProvider>
        <RouterProvider router={router} />
      </TooltipProvider>
    </Provider>,
  );
  // `render` only schedules the work, so the page may still be empty when the caller gets the
  // store.
  return store;
}
