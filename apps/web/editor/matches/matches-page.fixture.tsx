/*
 * Draws the panels for test strings and match information around a store made from a regex and its
 * texts. openMatchesPage parses the regex, gives the result to a new MatchRun, draws the page with
 * it and returns the store and an editor view once every listed text has a result. The drawn page
 * is kept in the module, so that the next call can close it first.
 */
import { EditorView } from "@codemirror/view";
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import type { CSSProperties } from "react";
import { getDefaultRegexConfig, getRegexParserOptions } from "../../engines/index.ts";
import { drawPage } from "../../frame/page-around.fixture.tsx";
import { MatchInformation } from "../../match-information/index.ts";
import {
  createRegexEditorState,
  createTestString,
  type Settings,
  toRegexParseSummary,
} from "../../store/index.ts";
import { MetaList, SectionHeading } from "../../ui/index.ts";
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

/**
 * Takes 1.6 parts of the width to the aside's one, about 62 percent. Without the minimum of 0, a
 * long line could push the aside out of its share.
 */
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

let page: Awaited<ReturnType<typeof drawPage>> | undefined;

/** Shows the test strings of a workspace with all that tells of their matches; anew at each call. */
export async function openMatchesPage(options: MatchesPageOptions) {
  const run = new MatchRun();
  const regexEditor = createContent(options);
  // Taken from the same state that the store gets, so that the parsed pattern and the page agree
  // on flavor and flags.
  const parserOptions = getRegexParserOptions(regexEditor);
  run.setPattern(toRegexParseSummary(parseRegex(regexEditor.regex, parserOptions), parserOptions));
  page?.close();
  page = await drawPage({
    element: <Page run={run} />,
    change: ({ settings }) => ({ regexEditor, settings: { ...settings, ...options.settings } }),
  });
  while (!hasEnded(run)) await new Promise(requestAnimationFrame);
  // With several texts, this is the view of the first editor in the document.
  const view = EditorView.findFromDOM(document.querySelector<HTMLElement>(".cm-editor")!)!;
  return { store: page.store, view };
}

/** Whether the first run over every text has. */
function hasEnded({ matches }: MatchRun): boolean {
  const found = [...matches.get().values()];
  // The length is checked because every() is true for an empty list, which would end the wait
  // before any text is listed.
  return found.length > 0 && found.every(({ lookup }) => lookup !== null);
}
