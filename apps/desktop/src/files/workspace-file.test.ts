/*
 * Saves over real files and checks that `writeWorkspaceFile` changes their text but not their
 * owner, group, mode or number of names. Each test gets a fresh file from `createSharedFile`,
 * records `describe()` or a link count, saves, and compares. Between them the tests reach both
 * ways of writing: a rename where the new file can take over the rights, and writing in place
 * where it cannot.
 */
import {
  chmodSync,
  chownSync,
  linkSync,
  readdirSync,
  readFileSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { createContent } from "../test-support/drafts.ts";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { TemporaryFolder } from "./temporary-folder.ts";
import { readWorkspaceFile, writeWorkspaceFile } from "./workspace-file.ts";

/**
 * Windows has no `getuid`, so the optional call gives undefined there and this is false.
 */
const isAdministrator = process.getuid?.() === 0;

/** A file that others use too, in a folder where everybody may write. */
function createSharedFile() {
  const folder = createTestFolder();
  chmodSync(folder, 0o777);
  const path = join(folder, "shared.svlb");
  writeFileSync(path, "old text that is longer or shorter than the new one");
  // A mode given on creation would be cut by the umask; `chmod` sets exactly these bits.
  chmodSync(path, 0o666);
  const temporaryFolder = new TemporaryFolder(createTestFolder());
  const save = (regex: string) =>
    writeWorkspaceFile(path, createContent({ regex }), temporaryFolder);
  const readRegex = async () => (await readWorkspaceFile(path)).workspace.regex;
  const describe = () => {
    const { uid, gid, mode, nlink } = statSync(path);
    return { uid, gid, mode, nlink };
  };
  return { folder, path, save, readRegex, describe };
}

test("a saved file stays with its group", async () => {
  const { path, save, readRegex, describe } = createSharedFile();
  // An administrator may give a file to any group number, others only to a group they are in; -1
  // leaves the group as it is.
  const group = isAdministrator ? 1234 : (process.getgroups?.().at(-1) ?? -1);
  chownSync(path, -1, group);
  const before = describe();
  await save("new");
  expect(describe()).toEqual(before);
  expect(await readRegex()).toBe("new");
});

test("a file of two names has the new text under both, whatever its length", async () => {
  const { folder, path, save, readRegex, describe } = createSharedFile();
  linkSync(path, join(folder, "other.svlb"));
  // 5000 letters make the file grow, and "short" then makes it shrink, so leftover old text would
  // show.
  for (const regex of ["a".repeat(5000), "short"]) {
    await save(regex);
    // A rename would leave `path` with one name; 2 shows that the file itself was written.
    expect([await readRegex(), describe().nlink]).toEqual([regex, 2]);
  }
  expect(readdirSync(folder)).toEqual(["other.svlb", "shared.svlb"]);
  expect(readFileSync(join(folder, "other.svlb"))).toEqual(readFileSync(path));
});

test("a file of somebody else stays theirs", async ({ skip }) => {
  if (!isAdministrator) skip("Only the administrator can act as two people.");
  const { path, save, readRegex, describe } = createSharedFile();
  chownSync(path, 1234, 1234);
  const before = describe();
  try {
    // Only the effective user changes, so the process can still go back to 0. User 65534 may write
    // here through the modes 0o777 and 0o666, but cannot give a new file to user 1234.
    process.seteuid!(65534);
  } catch {
    skip("Debian's own Node lets nobody act as another user.");
  }
  await save("new").finally(() => process.seteuid!(0));
  expect(describe()).toEqual(before);
  expect(await readRegex()).toBe("new");
});
