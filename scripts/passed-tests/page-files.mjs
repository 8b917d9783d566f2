// @ts-check
import { createHash } from "node:crypto";
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { root } from "../run-step.mjs";
import { listFolder } from "../stamps.mjs";
import { readFile } from "./node-files.mjs";
import { getPageNotes } from "./page-notes.mjs";

// What runs of a test in pages: the built files that they load, which are noted as it goes.

/**
 * What differs between builds though a file does the same: the parts of names that stand for a content,
 * and the time of the build.
 */
const marks =
  /-[\w-]{8}(?=\.(?:js|css|json|svg|wasm|woff2|packed))|(?<=assets\/)[\w-]{8}(?=\/)|\d{4}-\d\d-\d\dT[\d:.]+Z/g;

/** What the built files of all pages hold, by their names without marks; a few share a name. */
function readBuiltFiles() {
  /** @type {Map<string, string[]>} */
  const files = new Map();
  for (const folder of [".cache/browser-tests", "apps/web/dist"]) {
    for (const path of listFolder(join(root, folder))) {
      const name = path.replace(marks, "");
      const content = readFileSync(path, "latin1").replace(marks, "");
      const hash = createHash("sha256").update(content).digest("hex");
      files.set(name, [...(files.get(name) ?? []), hash].sort());
    }
  }
  return files;
}

/** @type {Map<string, string[]> | undefined} */
let builtFiles;

/**
 * Stands for what the pages of a test loaded when it last ran, as it was built when this was first called.
 * @param {string} test the path of its file
 */
export function hashPageFiles(test) {
  builtFiles ??= readBuiltFiles();
  const notes = getPageNotes(test);
  const paths = existsSync(notes) ? readFileSync(notes, "utf8").split("\n") : [];
  const loaded = new Map(paths.map((path) => [path.replace(marks, ""), path]));
  const hash = createHash("sha256");
  for (const name of [...loaded.keys()].sort()) {
    // What is not built is a source that a page reads as it stands.
    const path = loaded.get(name) ?? "";
    const contents = builtFiles.get(name) ?? (existsSync(path) ? [readFile(path).hash] : []);
    hash.update([name, ...contents].join(" "));
  }
  return hash.digest("hex");
}
