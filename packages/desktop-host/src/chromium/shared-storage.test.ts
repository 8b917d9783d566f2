/*
 * Runs `SharedStorage` against real files in a temporary folder, mostly against content or a disk
 * that gives trouble. Each test stores a value, waits for `flush`, and then looks at the entries
 * or at what lies on the disk. Faults are made with folders standing where a file should be, which
 * needs no change of rights.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { UnwrittenFiles } from "../system/unwritten-files.ts";
import { SharedStorage } from "./shared-storage.ts";

/**
 * Call it only inside a running test, as the removal is tied to that test's end.
 */
function createFolder(): { folder: string; path: string } {
  const folder = mkdtempSync(join(tmpdir(), "storage-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return { folder, path: join(folder, "local-storage.json") };
}

test("what no page could take in at its start is left out, and the rest stays", async () => {
  const { path } = createFolder();
  writeFileSync(path, JSON.stringify({ fill: "a".repeat(6e6), settings: "{}" }));
  const storage = new SharedStorage(path, new UnwrittenFiles());
  // The same oversized value comes in both ways, from the file and from a page.
  storage.store("fill", "a".repeat(6e6));
  await storage.flush();
  expect(storage.entries()).toEqual([["settings", "{}"]]);
});

test("a file that cannot be read is kept beside the new one, and so is the next", async () => {
  const { folder, path } = createFolder();
  const name = "local-storage.json";
  writeFileSync(path, '{"settings":"{mine');
  const first = new SharedStorage(path, new UnwrittenFiles());
  first.store("settings", "new");
  await first.flush();
  expect(readFileSync(first.preservedPath!, "utf8")).toBe('{"settings":"{mine');
  expect(new SharedStorage(path, new UnwrittenFiles()).entries()).toEqual([["settings", "new"]]);

  // As little can be read where the disk has a fault, or the rights are missing.
  rmSync(path);
  // A folder in the file's place makes the reading itself fail, not just the parsing.
  mkdirSync(path);
  const second = new SharedStorage(path, new UnwrittenFiles());
  second.store("settings", "newest");
  await second.flush();
  // The broken text became number 1 and the folder number 2, so neither replaced the other.
  expect(readdirSync(folder).sort()).toEqual([
    name,
    `${name}.unreadable-1`,
    `${name}.unreadable-2`,
  ]);
});

test("what the disk does not take is written once it does", async () => {
  const { path } = createFolder();
  const unwritten = new UnwrittenFiles();
  const heard: string[] = [];
  unwritten.on("failed", () => heard.push("failed"));
  unwritten.on("written", () => heard.push("written"));
  const storage = new SharedStorage(path, unwritten);
  // Blocks the writing, which goes through this name first.
  mkdirSync(`${path}.tmp`);
  for (const value of ["first", "second"]) {
    storage.store("settings", value);
    await storage.flush();
  }
  // Two writes failed, but only the first is announced.
  expect(heard).toEqual(["failed"]);
  rmSync(`${path}.tmp`, { recursive: true });
  await unwritten.repeat();
  // Only the latest value is written on the repeat; "first" is never made up for.
  expect(JSON.parse(readFileSync(path, "utf8"))).toEqual({ settings: "second" });
  expect(heard).toEqual(["failed", "written"]);
});
