import type { GroupTable } from "@sievelab/regex-parser";
import type { TestString } from "@sievelab/schemas";
import { createSelector } from "../create-selector.ts";
import type { RootState } from "../root-state.ts";
import type { RegexParseSummary } from "./regex-parse-summary.ts";

/** What is known of the pattern's groups. */
type CaptureGroupInfo = Pick<
  RegexParseSummary,
  "captureGroupCount" | "definedSubpatterns" | "subpatternByNumber"
>;

// Shared, so that displays see no change while there is nothing.
const noGroups: GroupTable = {};
const noGroupInfo: CaptureGroupInfo = {
  captureGroupCount: 0,
  definedSubpatterns: [],
  subpatternByNumber: noGroups,
};

/** The test string of the selected tab; the first one when the selection names none. */
export function selectSelectedTestString({ regexEditor }: RootState): TestString {
  const { testStrings, selectedTestStringKey } = regexEditor;
  return testStrings.find(({ key }) => key === selectedTestStringKey) ?? testStrings[0]!;
}

/** Leaves out the test strings that the user has switched off. */
export function getEnabledTestStrings(testStrings: readonly TestString[]): TestString[] {
  return testStrings.filter((testString) => !testString.disabled);
}

export const selectEnabledTestStrings = createSelector(
  [(state: RootState) => state.regexEditor.testStrings],
  getEnabledTestStrings,
);

/** The last parse that was accepted; it may describe an older pattern. */
export function selectRegexParseSummary({ regexEditor }: RootState): RegexParseSummary | null {
  return regexEditor.parserState.result;
}

/** The names of the pattern's groups by their numbers. */
export function selectSubpatternByNumber(state: RootState): GroupTable {
  return selectRegexParseSummary(state)?.subpatternByNumber ?? noGroups;
}

/** What is known of the pattern's groups, the same record until a parse brings another one. */
export const selectCaptureGroupInfo = createSelector(
  [selectRegexParseSummary],
  (summary): CaptureGroupInfo => {
    if (!summary) return noGroupInfo;
    const { captureGroupCount, definedSubpatterns, subpatternByNumber } = summary;
    return { captureGroupCount, definedSubpatterns, subpatternByNumber };
  },
);
