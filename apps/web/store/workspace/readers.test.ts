/*
 * Checks the two decisions around a save: who will be able to read it, and which mode a new
 * workspace or a copy gets. Both are tables over plain functions.
 */
import { expect, test } from "vitest";
import { appReducer } from "../root-state.ts";
import { findReaders } from "./readers.ts";
import { chooseSaveMode, type SaveMode, toAccess } from "./save-mode.ts";

// The rows go from closed to open; toAccess without a mode means public. A local server outweighs
// all of them.
test.each([
  [toAccess("private"), "account"],
  [toAccess("locked"), "link"],
  [toAccess(), "editors"],
  [{ ...toAccess(), isLibraryEntry: true }, "everybody"],
])("what is open by %j is read by: %s", (access, readers) => {
  expect(findReaders(access, false)).toBe(readers);
  expect(findReaders(access, true)).toBe("computer");
});

test.each<[SaveMode, SaveMode | undefined, boolean, SaveMode]>([
  ["public", "public", false, "public"],
  ["public", "locked", false, "locked"],
  ["private", "public", false, "private"],
  // Another computer has chosen it since, or nobody could be asked.
  ["public", "private", false, "private"],
  ["public", undefined, false, "private"],
  ["public", "public", true, "private"],
])(
  "with %s here, %s in the account, a private original: %s, a copy is %s",
  (here, account, isPrivate, mode) => {
    // The reducer is run once only to get complete initial slices, in which nobody is signed in.
    const { user, settings, workspace } = appReducer(undefined, { type: "start" });
    const permalinkDetails = { ...workspace.permalinkDetails, isPrivate };
    const state = {
      user: { ...user, signedIn: true },
      settings: { ...settings, saveMode: here },
      workspace: { ...workspace, permalinkDetails },
    };
    expect(chooseSaveMode(state, account)).toBe(mode);
    // Puts the signed-out user back: without an account there is no mode to choose, whatever the
    // settings say.
    expect(chooseSaveMode({ ...state, user }, account)).toBe(undefined);
  },
);
