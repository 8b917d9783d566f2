/*
 * Checks reading and replacing files on a real file system, with a named pipe and /dev/full for
 * the cases that ordinary files do not give. Both ways of writing, at once and step by step, must
 * pass the same test.
 */
import { execFileSync } from "node:child_process";
import { mkdirSync, readFileSync, statSync, symlinkSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { replaceFile, replaceFileNow } from "@sievelab/desktop-host";
import { expect, test } from "vitest";
import { writeAgain } from "../session/write-again.ts";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { readTextFile } from "./storage.ts";

test("only a regular file is read, and nothing waits for a pipe", async () => {
  const folder = createTestFolder();
  execFileSync("mkfifo", [join(folder, "pipe")]);
  for (const path of [folder, join(folder, "pipe")]) {
    await expect(readTextFile(path)).rejects.toThrow("does not point to a regular file");
  }
  writeFileSync(join(folder, "text"), "ä");
  // The limit counts bytes, not characters: "ä" takes two in UTF-8, so 2 lets it through and 1
  // does not.
  expect(await readTextFile(join(folder, "text"), 2)).toBe("ä");
  await expect(readTextFile(join(folder, "text"), 1)).rejects.toThrow("too large");
});

test.each([
  ["at once", async (path: string, text: string) => replaceFileNow(path, text)],
  ["step by step", replaceFile],
])("a file written %s is private and whole, or stays as it was", async (_, write) => {
  const folder = createTestFolder();
  const path = join(folder, "new/folder/file");
  await write(path, "old");
  expect(statSync(path).mode & 0o777).toBe(0o600);
  // New text goes to the ".tmp" name first. This link leads it to /dev/full, so the write fails
  // before the old file is touched.
  symlinkSync("/dev/full", `${path}.tmp`);
  await expect(write(path, "new")).rejects.toThrow("no space left on device");
  await expect(writeAgain(path, "new")).rejects.toThrow("The disk is full");
  expect(readFileSync(path, "utf8")).toBe("old");
  mkdirSync(join(folder, "folder.tmp"));
  await expect(write(join(folder, "folder"), "new")).rejects.toThrow("EISDIR");
});
