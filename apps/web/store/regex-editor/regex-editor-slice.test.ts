/*
 * Checks the reducer of the regex editor by folding actions over plain states, without a store.
 * Many cases start from the shared `parsed` state, whose pattern, token and tabs are all set, so
 * that a lost or needless change shows. They cover what must leave the state alone, what makes a
 * parse stale, the upkeep of the test strings and the load counter. The last group takes patterns
 * through changes of flavour, where the way back depends on what was edited in between.
 */
import type { UnknownAction } from "@reduxjs/toolkit";
import { parseRegex, REGEX_FLAVORS } from "@sievelab/regex-parser";
import { EMPTY_TEXTS } from "@sievelab/schemas";
import { describe, expect, test } from "vitest";
import { getAvailableFlags, getFlavorInfo, normalizeFlags } from "../../engines/index.ts";
import { selectedRegexTokenChanged } from "../active-regex/regex-source.ts";
import { buildWorkspaceState } from "../workspace/build-workspace-state.ts";
import { workspaceClosed, workspaceLoaded } from "../workspace/workspace-actions.ts";
import {
  additionalTestStringAdded,
  regexDelimiterChanged,
  regexEditorReducer,
  regexFlagsChanged,
  regexFlavorChanged,
  regexParsed,
  regexParsingStarted,
  regexStringChanged,
  substStringChanged,
  testStringChanged,
  testStringDisabledChanged,
  testStringRemoved,
  testStringRenamed,
  testStringSelected,
  testStringsLoaded,
  testStringsReordered,
  textsConverted,
} from "./regex-editor-slice.ts";
import { createRegexEditorState, type RegexEditorState } from "./regex-editor-state.ts";
import { toRegexParseSummary } from "./regex-parse-summary.ts";

function reduce(state: RegexEditorState, ...actions: UnknownAction[]): RegexEditorState {
  return actions.reduce(regexEditorReducer, state);
}

/**
 * The parser and the summary get the same options, because the reducer accepts a summary only when
 * it fits the flags in the state. The default `gm` is what a new editor state has.
 */
function parse(regex: string, flags = "gm") {
  const options = { flavor: "pcre2", flags } as const;
  return toRegexParseSummary(parseRegex(regex, options), options);
}

/**
 * The text equals the key, so writing `b` to the tab `b` counts as no change.
 */
const testString = (key: string) => ({ key, name: null, value: key, disabled: false });

/** A parsed pattern with a selected token, and three test strings of which the second is selected. */
const parsed = reduce(
  {
    ...createRegexEditorState({
      testStrings: ["a", "b", "c"].map(testString),
      selectedTestStringKey: "b",
    }),
    routeLoadId: 3,
  },
  regexParsed(parse("x+")),
  selectedRegexTokenChanged({
    regexSource: { kind: "regex-editor", routeLoadId: 3 },
    tokenId: 7,
  }),
);

test("a new page has an empty pattern and one empty test string", () => {
  const state = createRegexEditorState();
  expect(state).toMatchObject({
    routeLoadId: 0,
    regex: "",
    flavor: "pcre2",
    flags: "gm",
    delimiter: "/",
    testStrings: [{ name: null, value: null, disabled: false }],
  });
  // The key is random, so the test can only compare it with the selection.
  expect(state.testStrings[0]?.key).toBe(state.selectedTestStringKey);
});

describe("actions that change nothing leave the very same state", () => {
  // Several rows rely on clean-up before the comparison: `gmQ` is reduced to `gm`, and a name of
  // blanks is trimmed to nothing and stored as null, which it was before. An order is taken only
  // if it names each present key exactly once. A token counts only when its source carries the
  // load number of the state, here 3 and not 2.
  test.each<[string, UnknownAction]>([
    ["the same pattern", regexStringChanged("x+")],
    ["flags that come out the same", regexFlagsChanged("gmQ")],
    ["a delimiter that is not listed", regexDelimiterChanged('"')],
    ["the same flavour", regexFlavorChanged("pcre2")],
    ["the same text", testStringChanged({ value: "b" })],
    ["a text for no test string", testStringChanged({ testStringKey: "z", value: "t" })],
    ["no loaded files", testStringsLoaded([])],
    ["removing what is not there", testStringRemoved("z")],
    ["the same order", testStringsReordered(["a", "b", "c"])],
    ["an order that has lost a test string", testStringsReordered(["c", "a"])],
    ["an order that doubles a test string", testStringsReordered(["c", "a", "a"])],
    ["a name of blanks", testStringRenamed({ testStringKey: "a", name: "  " })],
    [
      "a token of an earlier workspace",
      selectedRegexTokenChanged({
        regexSource: { kind: "regex-editor", routeLoadId: 2 },
        tokenId: 1,
      }),
    ],
    [
      "a token of a pipeline layer",
      selectedRegexTokenChanged({
        regexSource: { kind: "pipeline-layer", layerKey: "a" },
        tokenId: 1,
      }),
    ],
  ])("%s", (_, action) => {
    // `toBe` compares references. Immer hands back the original object when no field ends up with
    // a new value, and displays that compare by reference then have nothing to redo.
    expect(regexEditorReducer(parsed, action)).toBe(parsed);
  });

  test("a parse that has started already", () => {
    const parsing = reduce(parsed, regexParsingStarted());
    expect(parsing.parserState).toMatchObject({ isParsing: true, hasParsed: false });
    expect(reduce(parsing, regexParsingStarted())).toBe(parsing);
  });
});

test.each<[string, UnknownAction, object]>([
  ["another pattern", regexStringChanged("y"), { regex: "y" }],
  ["other flags", regexFlagsChanged("ig"), { flags: "ig" }],
  ["another delimiter", regexDelimiterChanged("~"), { delimiter: "~" }],
  [
    "another flavour",
    regexFlavorChanged("python"),
    { flavor: "python", flags: "gm", delimiter: '"' },
  ],
])("%s awaits a parse and keeps the last summary", (_, action, change) => {
  // Each row makes a real change, so token 7 is dropped and `hasParsed` turns false, while the
  // summary of `x+` stays as it was.
  const state = reduce(parsed, action);
  expect(state).toMatchObject({ ...change, selectedRegexTokenId: null });
  expect(state.parserState).toEqual({
    result: parsed.parserState.result,
    isParsing: true,
    hasParsed: false,
  });
});

test("a parse brings its pattern along, and counts only under the present flags", () => {
  // Writing the new text marks a parse as awaited at first; the summary then fits the state and
  // clears that mark in the same action.
  const fresh = reduce(parsed, regexParsed(parse("(a)")));
  expect(fresh).toMatchObject({
    regex: "(a)",
    parserState: { isParsing: false, hasParsed: true, result: { captureGroupCount: 1 } },
  });
  // This parse was made under `gm` while the state has moved on to `g`. Its text is still taken
  // over, but its summary is refused, so the result remains that of `(a)`.
  const late = reduce(fresh, regexFlagsChanged("g"), regexParsed(parse("(a)(b)")));
  expect(late).toMatchObject({
    regex: "(a)(b)",
    parserState: { hasParsed: false, result: { regex: "(a)" } },
  });
});

test("a summary keeps every group, however high its number or odd its name", () => {
  const options = { flavor: "dotnet", flags: "" } as const;
  const summary = toRegexParseSummary(
    parseRegex("(?<2147483647>a)(?<__proto__>b)", options),
    options,
  );
  // `Object.keys` lists own keys only. Assigning `__proto__` on an ordinary object would set its
  // prototype and leave no such key behind.
  expect(Object.keys(summary.subpatternByNumber)).toContain("2147483647");
  expect(Object.keys(summary.subpatternByName)).toContain("__proto__");
});

// The tab that moves into the freed place is selected: without `b` at index 1, `c` stands there.
// When the last one goes, nothing moves up and the new last one, `b`, is taken. Removing all three
// stops at `c`, since the only test string can't be removed. In a new order, unknown keys such as
// `gone` are skipped.
test.each<[string, UnknownAction[], string[], string]>([
  ["removing the selected one", [testStringRemoved("b")], ["a", "c"], "c"],
  ["removing another one", [testStringRemoved("a")], ["b", "c"], "b"],
  [
    "removing the selected last one",
    [testStringSelected("c"), testStringRemoved("c")],
    ["a", "b"],
    "b",
  ],
  ["removing all", ["a", "b", "c"].map((key) => testStringRemoved(key)), ["c"], "c"],
  ["a new order", [testStringsReordered(["c", "gone", "a", "b"])], ["c", "a", "b"], "b"],
])("%s", (_, actions, keys, selected) => {
  const state = reduce(parsed, ...actions);
  expect(state.testStrings.map(({ key }) => key)).toEqual(keys);
  expect(state.selectedTestStringKey).toBe(selected);
});

test("added and loaded test strings come last, under keys of their own, and are selected", () => {
  const files = [
    { name: "one", value: "1" },
    { name: "two", value: "2" },
  ];
  // Four tabs exist when the files arrive, so none makes room for them; only a lone empty one
  // would. That gives 3 + 1 + 2 = 6.
  const state = reduce(parsed, additionalTestStringAdded(), testStringsLoaded(files));
  expect(state.testStrings.slice(3)).toMatchObject([
    { name: null, value: null, disabled: false },
    { ...files[0], disabled: false },
    { ...files[1], disabled: false },
  ]);
  expect(new Set(state.testStrings.map(({ key }) => key)).size).toBe(6);
  expect(state.selectedTestStringKey).toBe(state.testStrings.at(-1)?.key);
});

test("fields of a test string", () => {
  // The first change names no key and so lands on the selected `b`. Renaming trims the ends of a
  // name but keeps the blank inside it.
  const state = reduce(
    parsed,
    testStringChanged({ value: "selected" }),
    testStringChanged({ testStringKey: "c", value: "named" }),
    testStringRenamed({ testStringKey: "a", name: "  a b  " }),
    testStringDisabledChanged({ testStringKey: "a", disabled: true }),
  );
  expect(state.testStrings).toEqual([
    { key: "a", name: "a b", value: "a", disabled: true },
    { key: "b", name: null, value: "selected", disabled: false },
    { key: "c", name: null, value: "named", disabled: false },
  ]);
});

test("every load and close raises the counter, whatever is loaded", () => {
  const located = { editorMode: "match", identity: "unsaved:regex:" } as const;
  const source = {
    kind: "url",
    settings: { defaultFlavor: "pcre2", defaultFlags: "gm", defaultDelimiter: "/" },
    searchParams: new URLSearchParams("regex=loaded"),
  } as const;
  // The counter goes on from the state being replaced, 3 to 4 and then 5 on closing. A late answer
  // that started under an older number can thus be told apart.
  const loaded = reduce(parsed, workspaceLoaded(buildWorkspaceState(located, source)));
  expect(loaded).toMatchObject({ routeLoadId: 4, regex: "loaded" });
  expect(reduce(loaded, workspaceClosed())).toMatchObject({ routeLoadId: 5, regex: "" });
});

describe("a look at other flavours", () => {
  // JavaScript knows neither the flag `x` nor the delimiter `~`, so this pattern can't go there
  // unchanged.
  const pattern = { regex: "\\d # digit", flags: "gmx", delimiter: "~", flavor: "pcre2" } as const;
  const to = regexFlavorChanged;
  const setFlags = regexFlagsChanged;
  // Holds every text field, as a conversion must: the way back is open only while all of them
  // equal what the journey last recorded.
  const inJavaScript = {
    ...EMPTY_TEXTS,
    ...pattern,
    flags: "gm",
    delimiter: "/",
    flavor: "javascript",
  } as const;

  test("costs a pattern nothing, whatever the way", () => {
    for (const flavor of REGEX_FLAVORS) {
      // Taking all available flags and the last listed delimiter makes any loss on the way
      // visible.
      const flags = normalizeFlags(flavor, [...getAvailableFlags(flavor)].join(""));
      const delimiter = getFlavorInfo(flavor).delimiters.at(-1)!;
      const written = { regex: "a", flavor, flags, delimiter };
      const before = { ...createRegexEditorState(), ...written };
      for (const first of REGEX_FLAVORS) {
        for (const second of REGEX_FLAVORS) {
          // The first change records the start, the second carries it along, and the third finds
          // the flavour of the start and writes it back whole. Where a step names the present
          // flavour, it does nothing.
          const back = reduce(before, to(first), to(second), to(flavor));
          expect(back, `${flavor} by ${first} and ${second}`).toMatchObject(written);
        }
      }
    }
  });

  // With `gmx`, JavaScript shows `gm` while `x` waits. Switching to `gi` there drops `m` and adds
  // `i`, so the return to PCRE2 gives `gxi`. A conversion keeps the recorded start, which is why
  // its `$&` is gone again after the way back. Retyping the old pattern by hand breaks that
  // record, and the return then rests on `written`.
  test.each<[string, UnknownAction[], object]>([
    ["leaves out what is not known there", [to("javascript")], { flags: "gm", delimiter: "/" }],
    ["leads on to one that has the flag", [to("javascript"), to("python")], { flags: "gmx" }],
    [
      "takes flags along that are switched",
      [to("javascript"), setFlags("gi"), to("python"), to("pcre2")],
      { ...pattern, flags: "gxi" },
    ],
    [
      "becomes more than a look with a flag that the first one lacks",
      [setFlags("g"), to("golang"), to("python"), setFlags("ga"), to("golang"), to("python")],
      { flags: "ga" },
    ],
    [
      "may include a conversion",
      [
        to("javascript"),
        textsConverted({ ...inJavaScript, regex: "\\d", substString: "$&" }),
        to("python"),
        to("pcre2"),
      ],
      { ...pattern, substString: "" },
    ],
    [
      "may include a conversion that is undone by hand",
      [
        to("javascript"),
        textsConverted({ ...inJavaScript, regex: "\\d", written: { ...inJavaScript, ...pattern } }),
        regexStringChanged(pattern.regex),
        to("pcre2"),
      ],
      pattern,
    ],
    [
      "takes a replacement back that is typed there",
      [to("python"), substStringChanged("[]"), to("pcre2")],
      { ...pattern, substString: "[]" },
    ],
    [
      "is more than that for others, which need the replacement converted",
      [to("python"), substStringChanged("\\1"), to("java")],
      { written: { flavor: "python" } },
    ],
    [
      "ends with another pattern, which has flags of its own",
      [to("javascript"), regexStringChanged("a b"), to("pcre2")],
      { flags: "gm", delimiter: "/" },
    ],
  ])("%s", (_, actions, expected) => {
    // A typed replacement also breaks the record. PCRE2, in which the pattern was written, takes
    // `[]` as it stands; on the way to Java, `\1` makes the Python texts the written ones. With
    // the new pattern `a b` nothing waits any more, so `gm` and `/` stay. `toMatchObject` checks
    // just the fields that a row names.
    expect(reduce({ ...createRegexEditorState(), ...pattern }, ...actions)).toMatchObject(expected);
  });
});
