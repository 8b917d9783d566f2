// @ts-check
import { createHash } from "node:crypto";
import { readFileSync, statSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { root } from "../run-step.mjs";
import { listFolder } from "../stamps.mjs";

// What runs of a test in Node: every file that its modules name, be it to import it or to read it.

/** Strings that may name a file, as seen from their module or from the repository's folder. */
const names =
  /new URL\(\s*["`]([^"`$?]+)|["`]((?:\.\.?|@sievelab|apps|packages|engines|scripts|tests)\/[^"`$?\s]*)/g;
/** What is gone when a module runs. */
const types = /^(import|export) type [^;]*;|typeof import\([^)]*\)/gm;
/** A module that lists folders may read whatever lies beside it. */
const listsFolders = /\breaddir/;
/** One that knows the repository's folder may read all of it. */
const readsAll = /import .*\broot\b.* from ".*run-step\.mjs"/;

/**
 * @param {string} from
 * @param {string} name
 */
function resolve(from, name) {
  if (name.startsWith("@")) {
    try {
      return createRequire(from).resolve(name);
    } catch {
      return "";
    }
  }
  return join(name.startsWith(".") ? dirname(from) : root, name);
}

/**
 * @param {string} from
 * @param {string} text
 */
function* findNamed(from, text) {
  if (listsFolders.test(text)) yield* listFolder(dirname(from));
  if (readsAll.test(text)) yield* listFolder(root);
  for (const [, address, name = ""] of text.replace(types, "").matchAll(names)) {
    const path = address ? join(dirname(from), address) : resolve(from, name);
    // What tests leave there changes with each run.
    if (path.includes("/.cache")) continue;
    const found = statSync(path, { throwIfNoEntry: false });
    if (found?.isFile()) yield path;
    // A built program needs what was built with it.
    if (found?.isFile() && /\/(dist|built)\/.*js$/.test(path)) yield* listFolder(dirname(path));
    // A folder around the module is only where other names begin.
    if (found?.isDirectory() && !from.startsWith(path)) yield* listFolder(path);
  }
}

/** @type {Map<string, { hash: string, named: string[] }>} */
const files = new Map();

/**
 * A file as it was when it was first asked for.
 * @param {string} path
 */
export function readFile(path) {
  let file = files.get(path);
  if (!file) {
    const content = readFileSync(path);
    const isModule = /\.(tsx?|mjs)$/.test(path) && !/\/(dist|built)\//.test(path);
    file = {
      hash: createHash("sha256").update(content).digest("hex"),
      named: isModule ? [...findNamed(path, content.toString())] : [],
    };
    files.set(path, file);
  }
  return file;
}

/** @param {Iterable<string>} paths */
function hash(paths) {
  const all = createHash("sha256");
  for (const path of [...paths].sort()) all.update(path).update(readFile(path).hash);
  return all.digest("hex");
}

/**
 * Stands for the files of a folder.
 * @param {string} folder
 */
export const hashFolder = (folder) => hash(listFolder(folder));

/**
 * Stands for a module and for all that it names, as it was when it was first asked for.
 * @param {string} path
 */
export function hashModule(path) {
  const files = new Set([path]);
  for (const file of files) for (const named of readFile(file).named) files.add(named);
  return hash(files);
}
