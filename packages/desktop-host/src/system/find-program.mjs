// @ts-check
// Plain JavaScript, because the set-up asks before anything else can run.
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

/**
 * Finds a program on PATH by the first of its names that is there.
 * @param {string[]} names
 */
export function findProgram(...names) {
  const folders = (process.env.PATH ?? "").split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(isExecutable);
}

/** The browser named by the setting SIEVELAB_CHROMIUM, else the one on PATH, if there is one. */
export const findBrowser = () =>
  process.env.SIEVELAB_CHROMIUM ?? findProgram("chromium", "chromium-browser", "google-chrome");

/** @param {string} path */
function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
