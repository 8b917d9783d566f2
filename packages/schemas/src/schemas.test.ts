/*
 * Holds the schemas to sample values, each paired with whether `check` should accept it. The
 * values grow from one valid workspace, `content`, by spreading it and changing little, so that a
 * refusal points to the change. Drafts and checkpoints build on the same record, and the last test
 * turns to the form that is saved to the backend. The schemas come through the package's index, so
 * they must stay exported there.
 */
import { expect, test } from "vitest";
import {
  check,
  desktopDraftCheckpointSchema,
  desktopEditorContentSchema,
  desktopEditorUrlSchema,
  desktopWorkspaceSchema,
  EMPTY_TEXTS,
  toSavedTexts,
  workspaceContentSchema,
} from "./index.ts";

/**
 * Has to stay valid as a whole: were it refused, rows that expect false would pass for the wrong
 * reason. The selected key must name the one test string, and a pipeline without layers goes with
 * a null selection.
 */
const content = {
  ...EMPTY_TEXTS,
  regex: "a+",
  flags: "gm",
  delimiter: "/",
  flavor: "pcre2",
  testStrings: [{ key: "t1", name: null, value: "aa", disabled: false }],
  selectedTestStringKey: "t1",
  persistedEditorMode: "match",
  unitTests: [],
  pipeline: { initialInput: "", layers: [], selectedLayerKey: null },
};
/**
 * A draft takes these details together or not at all. `persistedEditorMode` repeats the value in
 * `content`, so spreading this over it changes no mode.
 */
const recovery = {
  persistedEditorMode: "match",
  userDetails: { isOwner: false, isFavorite: false },
  libraryDetails: { title: null, description: null, author: null },
  permalink: {
    fragment: null,
    version: null,
    title: null,
    isPrivate: false,
    isLocked: false,
    isEditable: false,
    isLibraryEntry: false,
    permalinkDeleteCode: null,
    permalinkVersionDeleteCode: null,
    tags: [],
  },
};
/**
 * Keeps its key, which the editor's form needs and the backend's form refuses; the last test
 * relies on that.
 */
const testString = content.testStrings[0];
const layer = { key: "l1", name: null, disabled: false };
const pattern = { regex: "a", flags: "", delimiter: "/", flavor: "rust" };
const unitTest = { key: "u1", description: null, testString: "", compareString: "" };

const sorting = { type: "text", operation: "sort-lines", settings: { direction: "ascending" } };
const groupTest = { target: 1, criteria: "IS_NULL" };

/**
 * `rest` comes last and can replace the key. The new key must then be passed as `selectedLayerKey`
 * too, or the layer would be refused for a selection that names nothing.
 */
const withLayer = (rest: object, selectedLayerKey = "l1") => ({
  ...content,
  pipeline: { initialInput: "", layers: [{ ...layer, ...rest }], selectedLayerKey },
});
const withTest = (rest: object) => ({ ...content, unitTests: [{ ...unitTest, ...rest }] });
const limit = (count: number) =>
  withLayer({ type: "text", operation: "limit-lines", settings: { from: "first", count } });

// The criteria of a unit test depend on its target: "IS_NULL" passes with group 1 but fails with
// "regex". Group 0 fails because group numbers start at 1. A line limit is a whole number from 1
// to 9007199254740991, the largest safe integer, so 0 and 1.5 fail. The key "constructor" fails
// because `Object.prototype` has a member of that name.
test.each<[string, object, boolean]>([
  ["plain content", content, true],
  ["an extra member", { ...content, extra: 1 }, false],
  ["a missing member", { ...content, regex: undefined }, false],
  ["an unknown flavour", { ...content, flavor: "perl" }, false],
  ["no test string", { ...content, testStrings: [] }, false],
  ["two test strings of one key", { ...content, testStrings: [testString, testString] }, false],
  ["a selection that names no test string", { ...content, selectedTestStringKey: "x" }, false],
  [
    "a selection that names no layer",
    { ...content, pipeline: { ...content.pipeline, selectedLayerKey: "x" } },
    false,
  ],
  [
    "a test string whose key leads to what all objects share",
    {
      ...content,
      testStrings: [{ ...testString, key: "__proto__" }],
      selectedTestStringKey: "__proto__",
    },
    false,
  ],
  ["a test with such a key", withTest({ ...groupTest, key: "constructor" }), false],
  ["a layer with such a key", withLayer({ ...sorting, key: "__proto__" }, "__proto__"), false],
  ["a limit of 0 lines", limit(0), false],
  ["a sorting of lines", withLayer(sorting), true],
  ["a limit of 1.5 lines", limit(1.5), false],
  ["the highest limit", limit(9007199254740991), true],
  [
    "a replacement",
    withLayer({ type: "regex", operation: "replace", ...pattern, substitution: "", settings: {} }),
    true,
  ],
  [
    "a replacement without its text",
    withLayer({ type: "regex", operation: "replace", ...pattern, settings: {} }),
    false,
  ],
  [
    "a filter with a replacement text",
    withLayer({
      type: "regex",
      operation: "filter-lines",
      ...pattern,
      substitution: "",
      settings: { mode: "keep" },
    }),
    false,
  ],
  ["a test of group 0", withTest({ target: 0, criteria: "EQUALS" }), false],
  ["a test of group 1", withTest(groupTest), true],
  ["a group number as text", withTest({ target: "1", criteria: "IS_NULL" }), false],
  ["a whole pattern that is null", withTest({ target: "regex", criteria: "IS_NULL" }), false],
])("file content with %s", (_, value, matches) => {
  expect(check(desktopEditorContentSchema, value)).toBe(matches);
});

// The last row shows that a draft with all its details is still held to the rule on selections.
test.each<[string, object, boolean]>([
  ["file content", content, true],
  ["all recovery details", { ...content, ...recovery }, true],
  ["some recovery details", { ...content, userDetails: recovery.userDetails }, false],
  ["a wrong selection", { ...content, ...recovery, selectedTestStringKey: "x" }, false],
])("a draft with %s", (_, value, matches) => {
  expect(check(desktopWorkspaceSchema, value)).toBe(matches);
});

const draft = {
  url: "svlb://editor/",
  pageId: "regex",
  workspaceId: "page:1",
  isDirty: true,
  destination: null,
};

// JSON would write an endless width as null, which here means the default width, so infinity is
// refused outright. A workspace id has 1 to 128 characters: 128 pass, while 0 and 129 fail.
test.each<[string, object, boolean]>([
  ["metadata alone", draft, true],
  ["no workspace", { ...draft, workspace: null }, true],
  ["a workspace", { ...draft, workspace: content }, true],
  ["a default width", { ...draft, rightSidebarWidth: null }, true],
  ["an endless width", { ...draft, leftSidebarWidth: Number.POSITIVE_INFINITY }, false],
  ["an empty workspace id", { ...draft, workspaceId: "" }, false],
  ["the longest workspace id", { ...draft, workspaceId: "x".repeat(128) }, true],
  ["a workspace id that is too long", { ...draft, workspaceId: "x".repeat(129) }, false],
  ["a foreign address", { ...draft, url: "https://elsewhere.example/" }, false],
])("a checkpoint with %s", (_, value, matches) => {
  expect(check(desktopDraftCheckpointSchema, value)).toBe(matches);
});

// Each refused address departs from the accepted form in one way: no scheme and host, an
// unresolved "..", a capital in the host, or a user name.
test.each([
  ["svlb://editor/r/abc123", true],
  ["/r/abc123", false],
  ["svlb://editor/a/../b", false],
  ["svlb://Editor/", false],
  ["svlb://user@editor/", false],
])("%s as a tab's address", (url, matches) => {
  expect(check(desktopEditorUrlSchema, url)).toBe(matches);
});

test("a save to the backend is a pipeline or a pattern, not both", () => {
  const { name, value, disabled } = { name: null, value: "aa", disabled: false };
  const regex = {
    editorMode: "match",
    unitTests: [],
    ...toSavedTexts({ ...EMPTY_TEXTS, ...pattern }),
    testStrings: [{ name, value, disabled }],
  };
  const pipeline = { editorMode: "text-pipeline", initialInput: "", layers: [] };
  expect(check(workspaceContentSchema, regex)).toBe(true);
  expect(check(workspaceContentSchema, pipeline)).toBe(true);
  // The later spread wins, so `editorMode` is "text-pipeline" here, and the strict pipeline form
  // refuses the pattern's members.
  expect(check(workspaceContentSchema, { ...regex, ...pipeline })).toBe(false);
  expect(check(workspaceContentSchema, { ...regex, testStrings: [testString] })).toBe(false);
});
