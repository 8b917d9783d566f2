// @ts-check
import { mkdirSync, readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

// A stamp remembers that something was made from sources: it holds their names, and its time tells which
// of them have changed since.

const notSources = new Set(["node_modules", "dist", ".cache", ".git"]);

/**
 * All files below a folder, without what is installed or built there.
 * @param {string} folder
 * @returns {string[]}
 */
export function listFolder(folder) {
  return readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) return notSources.has(entry.name) ? [] : listFolder(path);
    return entry.isFile() && !entry.name.endsWith(".map") ? [path] : [];
  });
}

/**
 * The source files below a path, or the file itself.
 * @param {string} path
 */
export function listSources(path) {
  if (!statSync(path).isDirectory()) return [path];
  return listFolder(path).filter((file) => !/\.(test|fixture)\.tsx?$|README\.md$/.test(file));
}

/**
 * @param {string} stamp
 * @param {string[]} sources
 * @param {Date} time a source that was changed after it counts as new
 */
export function writeStamp(stamp, sources, time) {
  mkdirSync(dirname(stamp), { recursive: true });
  writeFileSync(stamp, sources.join("\n"));
  utimesSync(stamp, time, time);
}

/**
 * Whether there is a stamp, and no source was changed, added or removed since.
 * @param {string} stamp
 * @param {string[]} sources
 */
export function isStampValid(stamp, sources) {
  const time = statSync(stamp, { throwIfNoEntry: false })?.mtimeMs;
  return (
    time !== undefined &&
    readFileSync(stamp, "utf8") === sources.join("\n") &&
    sources.every((path) => statSync(path).mtimeMs < time)
  );
}
