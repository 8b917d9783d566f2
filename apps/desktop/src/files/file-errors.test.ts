/*
 * Provokes real failures and checks that the sentence shown is one for users, not the system's
 * code. The full disk comes from /dev/full, so the system must have that device.
 */
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { explainError, explainWriteErrors } from "./file-errors.ts";

test.each<[string, string, (folder: string) => unknown]>([
  ["a missing file", "This file no longer exists.", (folder) => readFileSync(join(folder, "a"))],
  ["a folder", "does not point to a regular file", (folder) => readFileSync(folder)],
  ["a full disk", "The disk is full.", () => writeFileSync("/dev/full", "a")],
  [
    "a long name",
    "Choose another one.",
    (folder) => writeFileSync(join(folder, "a".repeat(300)), ""),
  ],
  ["a fault that nobody thought of", "Please try again", () => process.kill(2 ** 30, 0)],
  [
    "an error with words of its own",
    "Choose a file.",
    () => {
      throw new Error("Choose a file.");
    },
  ],
])("nobody reads a system's code for %s", async (_, sentence, fail) => {
  const folder = createTestFolder();
  // The async wrapper turns a synchronous throw into a rejection, and catch hands the error back
  // as a value.
  const error = await (async () => fail(folder))().catch((reason) => reason);
  expect(explainError(error)).toContain(sentence);
});

test("a folder that is gone is named as such to whoever writes there", async () => {
  // Nothing makes "gone", so the write fails with ENOENT. WRITE_REASONS is asked first and names
  // the folder, where REASONS would name the file.
  const path = join(createTestFolder(), "gone", "file");
  await expect(explainWriteErrors(async () => writeFileSync(path, ""))).rejects.toThrow(
    "This folder no longer exists.",
  );
});
