/*
 * Proves that the entries of the library work in the engines they name and reach the database in
 * order. Pattern entries are parsed, run on their sample text and measured by their own unit
 * tests; pipeline entries go through runLayers instead. Where an entry produces text, its title
 * looks up the expected result in `outputs`. The last two tests fill a database in memory and read
 * it back through listEntries.
 */
import { MatchResult } from "@sievelab/engines";
import { openEngine } from "@sievelab/engines/open-engine";
import { getDelimiters, parseRegex } from "@sievelab/regex-parser";
import { workspaceContentSchema } from "@sievelab/schemas";
import * as v from "valibot";
import { expect, onTestFinished, test } from "vitest";
import { getRegexParserOptions } from "../../../../web/engines/index.ts";
import { evaluateUnitTest } from "../../../../web/unit-tests/running/evaluate-unit-test.ts";
import { openDatabase } from "../../database/open-database.ts";
import { librarySchema, listEntries } from "../list-entries.ts";
import { addFirstEntries } from "./add-first-entries.ts";
import { firstEntries } from "./first-entries.ts";
import { runLayers } from "./run-layers.fixture.ts";

/** What some entries make of their own text. */
const outputs: Record<string, string> = {
  "Day, month and year into ISO order": "Ordered 2026-02-03, sent 2026-02-05, paid 12/31/2026",
  "Thousands separators, decimals left alone":
    "1,234,567.891011 in account E1234567, 999 in cash, 10,000 owed",
  "Last name first": "Lovelace, Ada\nHopper, Grace Brewster\nBeethoven, Ludwig van\nHypatia",
  "Table of contents of a markdown text": "# Sieves\n## Coarse ones\n## Fine ones\n",
  "From camelCase to snake_case": "user_Name parse_HTML_Text ID x1_Y",
  "Blanks at the ends of lines": "first line\nsecond\n\n  third, with an indentation",
  "Settings as name and value, for sed": "HOST is localhost\nPORT is 8080\n# a remark\n2ND=no name",
  "Files and lines of a Python traceback": "/srv/app/main.py:12\n/srv/app/jobs.py:48\n",
  "Tidy up a list": "Pears\napples\npears\nplums\n",
  "Who tried to log in": "10.0.0.9\n10.0.0.7\n",
  "Clean up subtitles": "Is anybody there?\nADA: Only the\ngulls.",
};

// The title stands first in each row so that `%s` prints it as the name of the test. It is also
// the key into `outputs`: if an entry that produces text is renamed here but not there, the lookup
// gives undefined and the comparison fails.
test.each(firstEntries.map((entry) => [entry.title, entry] as const))(
  "%s",
  async (title, { workspace, description }) => {
    expect(v.is(workspaceContentSchema, workspace)).toBe(true);
    expect(description).toContain("**Its limits:**");
    if (workspace.editorMode === "text-pipeline") {
      // Runs the layers once with each kind of line end. Carriage returns are taken out of the
      // result before the comparison, so one expected text serves both runs.
      for (const lineEnd of ["\n", "\r\n"]) {
        const input = workspace.initialInput.replaceAll("\n", lineEnd);
        const text = await runLayers(workspace.layers, input);
        expect(text.replaceAll("\r", "")).toBe(outputs[title]);
      }
      return;
    }
    const { regex, flags, delimiter, flavor, unitTests, testStrings } = workspace;
    // The parser has to accept the pattern too, not only the engine, and it takes its options from
    // the workspace.
    const parsed = parseRegex(regex, getRegexParserOptions(workspace));
    expect(parsed.patternError).toBe(false);
    expect(getDelimiters(flavor)).toContain(delimiter);
    const engine = await openEngine(flavor);
    // Uses the entry's own flags unless the caller passes others, as the unit tests below do.
    const find = (testString: string, ownFlags = flags) => {
      const options = { flavor, isDebugging: false, calculateSteps: false };
      const payload = { regex, flags: ownFlags, delimiter, testString };
      return new MatchResult(engine.match(payload, options).packedMatchResult, testString);
    };
    const text = testStrings[0]?.value ?? "";
    // The checks use other strings than the sample in many entries, so they alone would not notice
    // a sample in which the pattern finds nothing.
    expect(find(text).matchCount).toBeGreaterThan(0);
    for (const unitTest of unitTests) {
      // Without `g` the search stops at the first match, which is what a check describes. The CSV
      // pattern would otherwise find two fields in `a,b`, while its check names only `a`.
      const matches = find(unitTest.testString, flags.replace("g", "")).getMatchResult();
      const { error, comparison } = evaluateUnitTest(unitTest, matches);
      // The test string stands on both sides just to show in a failure which check it was. Two
      // nulls mean that there was neither an error nor a difference.
      expect([unitTest.testString, error, comparison]).toEqual([unitTest.testString, null, null]);
    }
    // Both modes go through `substitute`; extractionMode tells the engine which of the two is
    // meant. The sample text is compared as a whole, so text that must stay untouched is checked
    // as well.
    if (workspace.editorMode === "substitution" || workspace.editorMode === "extraction") {
      const extractionMode = workspace.editorMode === "extraction";
      const substString = extractionMode ? workspace.extraction : workspace.substitution;
      const payload = { regex, flags, delimiter, testString: text, substString };
      expect(engine.substitute(payload, { flavor, extractionMode }).result).toBe(outputs[title]);
    }
  },
);

test("a new library has them in their order, and an emptied one stays empty", async () => {
  const database = await openDatabase(":memory:");
  onTestFinished(() => database.destroy());
  // Calls addFirstEntries on every read, so the second call below shows what a later start does
  // with a library that exists already.
  const readTitles = async () => {
    await addFirstEntries(database);
    const query = v.parse(librarySchema, { filterFlavors: [] });
    return (await listEntries(database, null, query)).data.map((entry) => entry.title);
  };
  const titles = await readTitles();
  // Compares only as many titles as the listing returned, since it may hold fewer than all
  // entries. What it does return must be the beginning of firstEntries, in the same order.
  expect(titles).toEqual(firstEntries.slice(0, titles.length).map((entry) => entry.title));
  const user = { id: 1, provider: "computer", subject: "owner", name: null, email: null };
  await database.insertInto("users").values(user).execute();
  // Now there is a user but no workspace, as after somebody has deleted everything. The next read
  // must not bring the entries back.
  await database.deleteFrom("workspaces").execute();
  expect(await readTitles()).toEqual([]);
});

// Only the top result counts. The words need not stand in the title: "swap names" is answered by
// the description of "Last name first", so rewording a description can break this test.
test("everyday words find the entry that is meant", async () => {
  const database = await openDatabase(":memory:");
  onTestFinished(() => database.destroy());
  await addFirstEntries(database);
  const find = async (search: string) => {
    const query = v.parse(librarySchema, { search, orderBy: "RELEVANCE", filterFlavors: [] });
    return (await listEntries(database, null, query)).data[0]?.title;
  };
  expect(await find("phone number")).toBe("Phone numbers in a list");
  expect(await find("remove duplicates")).toBe("Tidy up a list");
  expect(await find("swap names")).toBe("Last name first");
});
