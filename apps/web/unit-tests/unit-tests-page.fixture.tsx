/*
 * Draws the unit test panel and its summary side by side, with a real store behind them, for tests
 * that run in a browser. openUnitTestsPage draws the page, adds the tests to the store and then
 * parses the pattern. What it returns reads the tests back from that store and replaces the
 * pattern.
 */
import { parseRegex } from "@sievelab/regex-parser";
import type { UnitTest } from "@sievelab/schemas";
import { getRegexParserOptions } from "../engines/index.ts";
import { drawPage } from "../frame/page-around.fixture.tsx";
import { regexParsed } from "../store/index.ts";
import { toRegexParseSummary } from "../store/regex-editor/regex-parse-summary.ts";
import { unitTestDetailsChanged, unitTestsAdded } from "../store/unit-tests/index.ts";
import { UnitTestSummarySection, UnitTestsPanel } from "./index.ts";

function Page() {
  return (
    <div style={{ display: "flex", height: "100vh", background: "var(--color-surface-field)" }}>
      <div style={{ display: "flex", flex: 2 }}>
        <UnitTestsPanel />
      </div>
      <section style={{ display: "flex", flex: 1 }} aria-label="Unit Test Summary">
        <UnitTestSummarySection />
      </section>
    </div>
  );
}

/** Opens unit tests, given by their names and texts, each of which the pattern is to match. */
export async function openUnitTestsPage(regex: string, tests: [name: string, text: string][]) {
  const { store } = await drawPage({
    element: <Page />,
    handle: { editorMode: "unit-tests", editorRegexSource: "regex-editor" },
  });
  // What all added tests share: they look at the regex as a whole and pass when it matches, so
  // there is nothing to compare with.
  const fields = { compareString: "", target: "regex", criteria: "DOES_MATCH" } as const;
  store.dispatch(
    unitTestsAdded(
      tests.map(([description, testString]) => ({ ...fields, description, testString })),
    ),
  );
  store.dispatch(unitTestDetailsChanged([]));
  const page = {
    readTests: (): UnitTest[] => store.getState().unitTests.tests,
    // Reads the parser options from the store at each call, and hands the same ones to the parser
    // and to the summary made of its result.
    setRegex(regex: string) {
      const options = getRegexParserOptions(store.getState().regexEditor);
      store.dispatch(regexParsed(toRegexParseSummary(parseRegex(regex, options), options)));
    },
  };
  page.setRegex(regex);
  return page;
}
