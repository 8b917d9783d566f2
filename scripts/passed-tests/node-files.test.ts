import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";

const files = {
  "a.test.ts": `
import { b } from "./b.ts";
import type { C } from "./types.ts";
const text = readFileSync(new URL("text.txt", import.meta.url));
const cases = listCases(new URL("cases/", import.meta.url));`,
  "b.ts": `export const worker = new URL("./worker.ts", import.meta.url);`,
  "worker.ts": "",
  "types.ts": "",
  "text.txt": "",
  "cases/first.json": "",
  "other.ts": "",
};

test.each([
  ["a.test.ts", true],
  ["b.ts", true],
  ["worker.ts", true],
  ["text.txt", true],
  ["cases/second.json", true],
  ["types.ts", false],
  ["other.ts", false],
])("a test is no longer the same when %s changes: %s", async (name, isNew) => {
  const folder = mkdtempSync(join(tmpdir(), "node-files-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  mkdirSync(`${folder}/cases`);
  for (const [path, text] of Object.entries(files)) writeFileSync(`${folder}/${path}`, text);
  const hash = async () => {
    // It remembers what it has read.
    vi.resetModules();
    const { hashModule } = await import("./node-files.mjs");
    return hashModule(`${folder}/a.test.ts`);
  };
  const before = await hash();
  writeFileSync(`${folder}/${name}`, "// new");
  expect((await hash()) !== before).toBe(isNew);
});
