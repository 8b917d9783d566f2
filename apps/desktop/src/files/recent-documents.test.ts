/*
 * Checks the list of recent documents through its public methods and through the JSON file it
 * leaves in the profile folder. Each test opens its list on a folder of its own unless it passes
 * one in, which is how a next start and a damaged file are played.
 */
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { UnwrittenFiles } from "@sievelab/desktop-host";
import { expect, test, vi } from "vitest";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { RecentDocuments } from "./recent-documents.ts";

function openDocuments({ folder = createTestFolder(), platform = "linux" } = {}) {
  const onChange = vi.fn();
  const documents = new RecentDocuments(folder, platform, new UnwrittenFiles(), onChange);
  const paths = (kind: "file" | "workspace") => documents.entries(kind).map(({ path }) => path);
  return { folder, onChange, documents, paths };
}

test("the newest twenty documents are kept, also for the next start", () => {
  const { folder, documents, paths, onChange } = openDocuments();
  for (let number = 1; number <= 21; number++) documents.add("workspace", `/${number}.svlb`);
  documents.add("workspace", "/5.svlb");
  documents.add("workspace", "/x/../5.svlb");
  // 21 additions and the move of "/5.svlb" to the front make 22. The last path resolves to
  // "/5.svlb", which is first already, so add returns before it reports.
  expect(onChange).toHaveBeenCalledTimes(22);
  expect(paths("workspace")).toHaveLength(20);
  expect(paths("workspace").slice(0, 2)).toEqual(["/5.svlb", "/21.svlb"]);
  // A second instance on the same folder knows only what the first one wrote to disk.
  expect(openDocuments({ folder }).paths("workspace")).toEqual(paths("workspace"));
  documents.removePaths(["/5.svlb"]);
  expect(paths("workspace")[0]).toBe("/21.svlb");
  // removePaths saves without calling onChange, so the count stays at 22.
  expect(onChange).toHaveBeenCalledTimes(22);
});

test("workspace files are no plain files", () => {
  const { documents, paths } = openDocuments();
  documents.add("file", "/a.SVLB");
  documents.add("file", "/a.txt");
  expect(paths("file")).toEqual(["/a.txt"]);
});

test("documents of one name show their whole path", () => {
  const { documents } = openDocuments();
  for (const path of ["/a/notes", "/b/notes", "/b/other"]) documents.add("file", path);
  expect(documents.entries("file").map(({ label }) => label)).toEqual([
    "other",
    "/b/notes",
    "/a/notes",
  ]);
});

test.each([
  ["win32", ["/a"]],
  ["linux", ["/a", "/A"]],
])("letter case on %s", (platform, expected) => {
  const { documents, paths } = openDocuments({ platform });
  // The platform is passed in, so both rules run on one system. On "win32" both spellings have the
  // key "/a", and the later one replaces the earlier.
  documents.add("file", "/A");
  documents.add("file", "/a");
  expect(paths("file")).toEqual(expected);
});

test.each([
  "{",
  JSON.stringify({ file: [] }),
  JSON.stringify({ file: ["relative"], workspace: [] }),
  JSON.stringify({ file: Array.from({ length: 21 }, (_, n) => `/${n}`), workspace: [] }),
])("a damaged list is replaced at the next change: %#", (text) => {
  const folder = createTestFolder();
  writeFileSync(join(folder, "recent-documents.json"), text);
  const { documents, paths } = openDocuments({ folder });
  // One bad part discards everything: broken JSON, a missing list, a relative path, or 21 entries
  // where 20 are allowed.
  expect(paths("file")).toEqual([]);
  documents.add("file", "/a");
  expect(JSON.parse(readFileSync(join(folder, "recent-documents.json"), "utf8"))).toEqual({
    file: ["/a"],
    workspace: [],
  });
});
