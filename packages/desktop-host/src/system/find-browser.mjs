// @ts-check
// Plain JavaScript, because the set-up asks before anything else can run.
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

const names = ["chromium", "chromium-browser", "google-chrome"];

/** The browser named by the setting SIEVELAB_CHROMIUM, else the one on PATH, if there is one. */
export function findBrowser() {
  const folders = (process.env.PATH ?? "").split(delimiter);
  const programs = names.flatMap((name) => folders.map((folder) => join(folder, name)));
  return process.env.SIEVELAB_CHROMIUM ?? programs.find(isExecutable);
}

/** @param {string} path */
function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
