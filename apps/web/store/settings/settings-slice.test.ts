/*
 * Runs the settings reducer and two selectors as plain functions, without a store. The cases turn
 * on `updatedAt`: a change by the user sets it to the present time, a received record brings its
 * own, and a stored copy is taken only when its time is later than that of the present settings.
 * Rejected or accepted, a stored copy leaves `isRestored` true.
 */
import { expect, test } from "vitest";
import { appReducer } from "../root-state.ts";
import {
  type SettingsState,
  selectDefaultEditorPath,
  selectKeyboardShortcutsDisabled,
  settingsReceived,
  settingsReducer,
  settingsReset,
  settingsRestored,
  settingsUpdated,
} from "./settings-slice.ts";

const initial = appReducer(undefined, { type: "start" });
/**
 * The time 7 is what the stored copies below are measured against. The large text shows whether a
 * field was kept or went back to its default, which is medium.
 */
const present: SettingsState = {
  ...initial.settings,
  defaultFlavor: "java",
  textSize: "large",
  updatedAt: 7,
};

test("the user's changes are stamped with the time, what comes from elsewhere is not", () => {
  const before = Date.now();
  const updated = settingsReducer(present, settingsUpdated({ theme: "dark" }));
  expect(updated).toMatchObject({ theme: "dark", textSize: "large" });
  expect(updated.updatedAt).toBeGreaterThanOrEqual(before);

  // A reset brings back the defaults but must not undo `isRestored`, or the shell page would stop
  // publishing.
  const restored = { ...present, isRestored: true };
  const reset = settingsReducer(restored, settingsReset());
  expect(reset).toEqual({
    ...initial.settings,
    updatedAt: expect.any(Number),
    isRestored: true,
    nextLanguage: null,
  });
  expect(reset.updatedAt).toBeGreaterThanOrEqual(before);

  // Time 3 is earlier than the present 7 and is taken all the same, because `settingsReceived`
  // compares no times.
  const published = { ...updated, updatedAt: 3 };
  expect(settingsReducer(present, settingsReceived(published))).toEqual(published);
  // Assigning equal values leaves the state object itself unchanged, so whoever compares by
  // identity sees no change.
  expect(settingsReducer(present, settingsReceived({ ...present }))).toBe(present);
});

const copy = { theme: "dark", textSize: "small", unknown: 1 };

// Each row gives the stored copy and what it changes in `present`. Times 5 and 7 are not later
// than 7, and the text "9" is no number, so those copies change nothing. In an accepted copy a
// missing field keeps its present value, while a wrong one falls back: `textSize: 3` gives medium,
// but the row with rust, which has no text size, keeps large.
test.each<[string, unknown, Partial<SettingsState>]>([
  ["none", null, {}],
  ["an older one", { ...copy, updatedAt: 5 }, {}],
  ["one of the same time", { ...copy, updatedAt: 7 }, {}],
  ["one without a time", copy, {}],
  ["one of a wrong time", { ...copy, updatedAt: "9" }, {}],
  [
    "a newer one, without what is not known",
    { ...copy, updatedAt: 9 },
    { theme: "dark", textSize: "small", updatedAt: 9, defaultFlags: "gm", defaultDelimiter: '"' },
  ],
  [
    "one with impossible values, which give way to the defaults one by one",
    { theme: null, textSize: 3, maxExecutionTime: "soon", wrapLines: false, updatedAt: 9 },
    {
      textSize: "medium",
      wrapLines: false,
      updatedAt: 9,
      defaultFlags: "gm",
      defaultDelimiter: '"',
    },
  ],
  [
    "one with a flag that its flavour lacks",
    { defaultFlavor: "rust", defaultFlags: "gmz", updatedAt: 9 },
    { defaultFlavor: "rust", defaultFlags: "gm", defaultDelimiter: '"', updatedAt: 9 },
  ],
  [
    "one with an unknown flavour",
    { defaultFlavor: "perl", defaultFlags: "i", updatedAt: 9 },
    { defaultFlags: "i", defaultDelimiter: '"', updatedAt: 9 },
  ],
])("the stored copy: %s", (_, stored, change) => {
  // `toEqual` with the whole state also fails if the field `unknown` of a stored copy gets in.
  const expected = { ...present, ...change, isRestored: true };
  expect(settingsReducer(present, settingsRestored(stored))).toEqual(expected);
});

test("what the settings decide", () => {
  const unitTests = appReducer(initial, settingsUpdated({ defaultFunction: "UNIT_TESTS" }));
  expect(selectDefaultEditorPath(initial)).toBe("/");
  expect(selectDefaultEditorPath(unitTests)).toBe("/unit-tests");
  expect(selectKeyboardShortcutsDisabled(initial)).toBe(false);
  const embedded = { ...initial, config: { ...initial.config, isEmbedded: true } };
  expect(selectKeyboardShortcutsDisabled(embedded)).toBe(true);
});
