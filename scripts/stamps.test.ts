/*
 * Each case builds a throwaway folder with one source and one built file, stamps the listed
 * sources, makes a single change and asks again whether the stamp holds. Sources are listed anew
 * before each call, so a file that comes or goes shows up in the list.
 */
import { mkdirSync, mkdtempSync, renameSync, rmSync, utimesSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { isStampValid, listSources, writeStamp } from "./stamps.mjs";

test.each<[string, boolean, (folder: string) => void]>([
  ["nothing", true, () => {}],
  ["what is built", true, (folder) => writeFileSync(`${folder}/dist/page.js`, "")],
  ["a test", true, (folder) => writeFileSync(`${folder}/a.test.ts`, "")],
  ["what explains it", true, (folder) => writeFileSync(`${folder}/README.md`, "")],
  ["the text of a source", false, (folder) => writeFileSync(`${folder}/a.ts`, "new")],
  ["a source that is gone", false, (folder) => rmSync(`${folder}/a.ts`)],
  ["an old file that is now a source", false, (f) => renameSync(`${f}/dist/old.ts`, `${f}/b.ts`)],
])("a change of %s leaves a stamp valid: %s", (_, isValid, change) => {
  const folder = mkdtempSync(join(tmpdir(), "stamps-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  mkdirSync(`${folder}/dist`);
  for (const path of [`${folder}/a.ts`, `${folder}/dist/old.ts`]) {
    writeFileSync(path, "");
    // Both files date from 0, before the stamp's one second. The renamed `old.ts` keeps that time,
    // so its age cannot give it away as a new source.
    utimesSync(path, 0, 0);
  }
  const stamp = join(folder, ".cache/stamp");
  // No stamp has been written yet, which must count as invalid.
  expect(isStampValid(stamp, listSources(folder))).toBe(false);
  writeStamp(stamp, listSources(folder), new Date(1000));
  change(folder);
  expect(isStampValid(stamp, listSources(folder))).toBe(isValid);
});
