// @ts-check
import { appendFileSync, mkdirSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

const folder = fileURLToPath(new URL("../../.cache/page-notes", import.meta.url));

/**
 * The file in which it is noted what the pages of a test load, a path in each line.
 * @param {string} test the path of its file
 */
export const getPageNotes = (test) => join(folder, test);

/**
 * @param {string} test
 * @param {string} path the file that a page loads
 */
export function notePageFile(test, path) {
  const notes = getPageNotes(test);
  mkdirSync(dirname(notes), { recursive: true });
  appendFileSync(notes, `${path}\n`);
}
