import {
  type EditorTexts,
  EMPTY_TEXTS,
  fromSavedTexts,
  type RegexData,
  type SavedRegexContent,
  type TestString,
} from "@sievelab/schemas";
import {
  getDefaultRegexConfig,
  normalizeRegexConfig,
  type RegexConfig,
} from "../../engines/index.ts";
import { createRandomKey, withNewKey } from "../../page/index.ts";
import { isSameRegex, type TokenId } from "../active-regex/regex-source.ts";
import type { RegexParseSummary } from "./regex-parse-summary.ts";

/** The pattern that the editor page works on, with its texts. */
export interface RegexEditorState extends EditorTexts {
  /**
   * Counts the workspaces loaded and closed in this page. Whatever answers late compares it with
   * the number it started with, and drops its answer when they differ.
   */
  routeLoadId: number;
  selectedRegexTokenId: TokenId | null;
  /** The texts in the flavour that they were written in, if that is another one; for `getWritten`. */
  written?: EditorTexts;
  /**
   * `start` comes back with its flavour for as long as the texts are `now`, which changes of flavour and
   * conversions have made of it.
   */
  journey?: { start: EditorTexts; now: EditorTexts };
  parserState: ParserState;
  /** Never empty; in the order of the tabs. */
  testStrings: TestString[];
  selectedTestStringKey: string;
}

/** How the parse of the pattern stands. */
export interface ParserState {
  /** The last parse that was accepted; may describe an older pattern. */
  result: RegexParseSummary | null;
  /** A parse of the present pattern is awaited. */
  isParsing: boolean;
  /** `result` describes exactly the present pattern. */
  hasParsed: boolean;
}

/** What a fresh editor state may start with. */
interface RegexEditorContent extends Partial<typeof EMPTY_TEXTS> {
  /** Taken as given: flags and delimiter must be valid for the flavour. */
  configuration?: RegexConfig;
  testStrings?: TestString[];
  selectedTestStringKey?: string;
}

/** A test string of its own tab; null is a text that nobody has touched. */
export function createTestString(value: string | null = null): TestString {
  return { key: createRandomKey(), name: null, value, disabled: false };
}

/** An editor that has just been opened with this content. */
export function createRegexEditorState({
  configuration = getDefaultRegexConfig(),
  testStrings = [],
  selectedTestStringKey,
  ...texts
}: RegexEditorContent = {}): RegexEditorState {
  const tabs = testStrings.length > 0 ? testStrings : [createTestString()];
  return {
    routeLoadId: 0,
    selectedRegexTokenId: null,
    ...EMPTY_TEXTS,
    ...texts,
    ...configuration,
    parserState: { result: null, isParsing: false, hasParsed: false },
    testStrings: tabs,
    selectedTestStringKey: selectedTestStringKey ?? tabs[0]!.key,
  };
}

/** The editor state of a saved workspace; `fallbackFlavor` stands in for a flavour not known here. */
export function regexEditorStateFromWorkspace(
  saved: SavedRegexContent,
  fallbackFlavor?: string,
): RegexEditorState {
  const { substString, extractionString, ...texts } = fromSavedTexts(saved);
  return createRegexEditorState({
    ...texts,
    configuration: normalizeRegexConfig(saved, { fallbackFlavor }),
    testStrings: saved.testStrings.map(withNewKey),
    substString: substString ?? "",
    extractionString: extractionString ?? "",
  });
}

/**
 * Writes pattern fields into the state. A real change clears the selected token and awaits a new
 * parse; the last summary stays, so that displays keep something to show until then.
 */
export function applyRegexChange(state: RegexEditorState, change: Partial<RegexData>): void {
  const { regex, flags, delimiter, flavor } = state;
  const next = { regex, flags, delimiter, flavor, ...change };
  if (isSameRegex(next, state)) return;
  Object.assign(state, next);
  state.selectedRegexTokenId = null;
  state.parserState.isParsing = true;
  state.parserState.hasParsed = false;
}

export function hasSameReplacements(a: EditorTexts, b: EditorTexts): boolean {
  return a.substString === b.substString && a.extractionString === b.extractionString;
}

/** Tells whether the test strings hold anything that a user put there. */
export function hasTestStringContent(testStrings: readonly TestString[]): boolean {
  return (
    testStrings.length > 1 ||
    testStrings.some(({ name, value, disabled }) => name !== null || Boolean(value) || disabled)
  );
}
