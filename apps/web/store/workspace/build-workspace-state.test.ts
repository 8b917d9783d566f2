/*
 * Workspaces are built here from an address, a saved version and a draft, and each result goes
 * through the real reducer with workspaceLoaded. The tests then read the slices directly, or ask
 * the selectors for the content to save and for whether there are changes. The fixtures build on
 * each other: the same pattern, unit test and layer appear without keys in the saved versions and
 * with fixed keys in the draft, so one set of values shows what a load must keep, make anew or
 * drop.
 */
import {
  type DesktopWorkspace,
  EMPTY_TEXTS,
  markVersion,
  type SavedWorkspace,
  toSavedTexts,
} from "@sievelab/schemas";
import { expect, test } from "vitest";
import { appReducer, type RootState } from "../root-state.ts";
import { buildWorkspaceState, type WorkspaceSource } from "./build-workspace-state.ts";
import { workspaceLoaded } from "./workspace-actions.ts";
import { selectWorkspaceDirty } from "./workspace-baseline.ts";
import { selectWorkspaceContent } from "./workspace-content.ts";
import { createWorkspaceState } from "./workspace-state.ts";

/**
 * The identity must not be null: without one there is no baseline, and selectWorkspaceDirty would
 * answer false whatever the state holds.
 */
const located = { editorMode: "match", identity: "unsaved:regex:" } as const;

/**
 * Starts from an undefined state, so nothing of an earlier test is left in the slices.
 */
function load(
  source: WorkspaceSource,
  location: Parameters<typeof buildWorkspaceState>[0] = located,
) {
  // Stands in for an editor that changes line ends. The conversion runs before the baseline is
  // taken, so a changed text must not count as an unsaved change.
  const convertText = (text: string) => text.replaceAll("\n", "\r\n");
  return appReducer(undefined, workspaceLoaded(buildWorkspaceState(location, source, convertText)));
}

function loadAddress(search: string, editorMode: "match" | "text-pipeline" = "match"): RootState {
  // None of these defaults is what a named flavour brings in the table below, so a row shows
  // whether a value came from the settings or from the flavour.
  const settings = { defaultFlavor: "java", defaultFlags: "gi", defaultDelimiter: '"' } as const;
  const searchParams = new URLSearchParams(search);
  return load({ kind: "url", settings, searchParams }, { ...located, editorMode });
}

// Default flags and delimiter hold only while the address names no flavour. So "flavor=perl",
// which is not known, falls back to java but gets "gm", not the "gi" of the settings. Where a text
// has several parameter names, the order of the names in readAddress decides, not that in the
// address: "subst" wins over "substitution". An empty "extraction=" still wins over "listSubst=2",
// as only a missing parameter is passed over.
test.each<[string, object]>([
  ["", { flavor: "java", flags: "gi", delimiter: '"', regex: "", substString: "" }],
  ["flags=m", { flavor: "java", flags: "m" }],
  ["flavor=python", { flavor: "python", flags: "gmu", delimiter: '"' }],
  ["flavor=boost&flags=i", { flavor: "posix_ere", flags: "i" }],
  ["flavor=perl", { flavor: "java", flags: "gm" }],
  ["flavor=pcre2&delimiter=~&regex=a%2Bb", { delimiter: "~", regex: "a+b" }],
  ["substitution=2&subst=1", { substString: "1" }],
  ["listSubstitution=3&listSubst=2&extraction=", { extractionString: "" }],
  ["listSubstitution=3&listSubst=2", { extractionString: "2" }],
  [
    "testString=t%0A",
    { testStrings: [{ key: expect.any(String), name: null, value: "t\r\n", disabled: false }] },
  ],
])("an address with %j", (search, expected) => {
  const state = loadAddress(search);
  expect(state.regexEditor).toMatchObject(expected);
  // Content from an address is part of the baseline, so a filled workspace starts as clean as an
  // empty one.
  expect(selectWorkspaceDirty(state)).toBe(false);
});

// In this mode readAddress swaps the parameters for an empty set, so "flavor=rust" is ignored as
// well and java comes from the settings.
test("a pipeline's address says nothing about a pattern", () => {
  expect(loadAddress("regex=a&flavor=rust", "text-pipeline").regexEditor).toMatchObject({
    regex: "",
    flavor: "java",
  });
});

const access = { isOwner: true, isLocked: true, title: "Mine", tags: ["t"] };
const savedVersion = { permalinkFragment: "abc123", version: 2, isLibraryEntry: true, ...access };
/**
 * Has no key, as in a saved version; the draft below adds one.
 */
const unitTest = {
  description: "d",
  testString: "a",
  compareString: "",
  target: "regex",
  criteria: "DOES_MATCH",
} as const;
const pattern = { regex: "a", flags: "g", delimiter: "/", flavor: "pcre2" } as const;
const layer = {
  name: null,
  disabled: false,
  type: "regex",
  operation: "replace",
  settings: {},
  substitution: "b",
  ...pattern,
} as const;

/**
 * The second test string has the value null, which must come back as null and not as an empty
 * text. The substitution and extraction stand after the spread texts, so they win over what the
 * spread gives.
 */
const savedRegex = {
  ...savedVersion,
  ...toSavedTexts({ ...EMPTY_TEXTS, ...pattern }),
  preferredEditorMode: "substitution",
  testStrings: [
    { name: "one", value: "1", disabled: false },
    { name: null, value: null, disabled: true },
  ],
  substitution: "s",
  extraction: null,
  unitTests: [unitTest],
} as const satisfies SavedWorkspace;

const savedPipeline: SavedWorkspace = {
  ...savedVersion,
  preferredEditorMode: "text-pipeline",
  textPipeline: { initialInput: "in", layers: [layer] },
};

test("a saved workspace comes back as it was sent, clean and without waiting tests", () => {
  const state = load(
    { kind: "saved", data: savedRegex, fallbackFlavor: "pcre2" },
    { editorMode: "substitution", identity: "saved:abc123:2" },
  );
  // The saved data says nothing about a favourite or a library title, so these come out as false
  // and null, even though the version is a library entry.
  expect(state.workspace).toMatchObject({
    saveDestination: "cloud",
    persistedEditorMode: "substitution",
    userDetails: { isOwner: true, isFavorite: false },
    permalinkDetails: {
      fragment: "abc123",
      version: 2,
      isLocked: true,
      title: "Mine",
      tags: ["t"],
    },
    libraryDetails: { title: null },
  });
  // Tests of a saved version do not wait for a run, unlike those of a draft, which are all marked.
  expect(state.unitTests.invalidatedTestKeys).toEqual([]);
  expect(selectWorkspaceDirty(state)).toBe(false);
  const { testStrings } = savedRegex;
  const texts = toSavedTexts({ ...EMPTY_TEXTS, ...pattern, substString: "s" });
  // The content to save has no keys, so it can be compared with the very test strings and unit
  // test that went in.
  expect(selectWorkspaceContent(state)).toEqual(
    markVersion({ editorMode: "substitution", ...texts, testStrings, unitTests: [unitTest] }),
  );
});

test("a saved pipeline comes back as it was sent, beside an empty pattern", () => {
  const state = load(
    { kind: "saved", data: savedPipeline, fallbackFlavor: "pcre2" },
    { editorMode: "text-pipeline", identity: "saved:abc123:2" },
  );
  // This flavour is the regex editor's own default: for a pipeline, fallbackFlavor is handed on to
  // the layers only.
  expect(state.regexEditor).toMatchObject({ regex: "", flavor: "pcre2" });
  expect(selectWorkspaceDirty(state)).toBe(false);
  expect(selectWorkspaceContent(state)).toEqual(
    markVersion({ editorMode: "text-pipeline", initialInput: "in", layers: [layer] }),
  );
});

/**
 * Fixed keys make a renewed key show up in the comparison. The second test string is the selected
 * one, so falling back to the first would be noticed.
 */
const draft: DesktopWorkspace = {
  ...EMPTY_TEXTS,
  ...pattern,
  substString: "s",
  extractionString: "e",
  testStrings: ["t1", "t2"].map((key) => ({ key, name: null, value: key, disabled: false })),
  selectedTestStringKey: "t2",
  persistedEditorMode: "extraction",
  unitTests: [{ key: "u1", ...unitTest }],
  pipeline: { initialInput: "in", layers: [{ key: "l1", ...layer }], selectedLayerKey: "l1" },
};

test.each([true, false])("a draft keeps all keys; with changes: %s", (isDirty) => {
  const state = load({
    kind: "draft",
    data: draft,
    destination: "file",
    isDirty,
    isSignedIn: true,
  });
  // What remains after taking these three out are fields of the regex editor: the texts, the test
  // strings and the selected key.
  const { unitTests, pipeline, persistedEditorMode, ...editor } = draft;
  expect(state.regexEditor).toMatchObject(editor);
  expect(state.unitTests).toMatchObject({ tests: unitTests, invalidatedTestKeys: ["u1"] });
  expect(state.textPipeline).toMatchObject(pipeline);
  expect(state.workspace).toMatchObject({ persistedEditorMode, saveDestination: "file" });
  // With changes, the baseline is only a dirty mark, which equals no content. Without them, it is
  // taken from the draft itself, so the two agree.
  expect(selectWorkspaceDirty(state)).toBe(isDirty);
});

test("a draft keeps its permalink without delete codes, and an account's rights while signed in", () => {
  // Blank details show what a withdrawn field has to go back to.
  const { permalinkDetails } = createWorkspaceState("match");
  const permalink = {
    ...permalinkDetails,
    ...{ fragment: "abc123", version: 1, title: "T", tags: ["t"], isEditable: true },
    ...{ permalinkDeleteCode: "all", permalinkVersionDeleteCode: "one" },
  };
  const userDetails = { isOwner: true, isFavorite: true };
  const libraryDetails = { title: "T", description: null, author: null };
  // The draft's user and library details go into the state without being copied, so each call
  // clones them; otherwise one restore could alter what a later expectation compares with.
  const restore = (isSignedIn: boolean, more: Partial<typeof permalink> = {}) => {
    const details = { permalink: { ...permalink, ...more }, userDetails, libraryDetails };
    const data = { ...draft, ...structuredClone(details) };
    return load({ kind: "draft", data, destination: "cloud", isDirty: false, isSignedIn })
      .workspace;
  };
  // Even the same account loses both delete codes, as the draft cannot tell who is signed in now.
  expect(restore(true)).toMatchObject({
    permalinkDetails: { ...permalink, permalinkDeleteCode: null, permalinkVersionDeleteCode: null },
    userDetails,
    libraryDetails,
  });
  const { fragment, version } = permalink;
  // Signed out, only the fragment, the version and the right to edit an open link remain of the
  // permalink; title and tags are blank again. The library details are kept.
  expect(restore(false)).toMatchObject({
    permalinkDetails: { ...permalinkDetails, fragment, version, isEditable: true },
    userDetails: { isOwner: false, isFavorite: false },
    libraryDetails,
  });
  // Each of these flags alone takes the right to edit away, while the flag itself stays, so the
  // page still knows how open the workspace is.
  for (const owned of [{ isPrivate: true }, { isLocked: true }, { isLibraryEntry: true }]) {
    expect(restore(false, owned).permalinkDetails).toMatchObject({ ...owned, isEditable: false });
  }
});
