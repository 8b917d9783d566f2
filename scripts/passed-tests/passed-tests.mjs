// @ts-check
import { createHash } from "node:crypto";
import { existsSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { root } from "../run-step.mjs";
import { listFolder } from "../stamps.mjs";
import { hashFolder, hashModule } from "./node-files.mjs";
import { hashPageFiles } from "./page-files.mjs";
import { getPageNotes } from "./page-notes.mjs";

// Remembers which test files have passed, and with what. Until that changes they would only pass again.
// What the machine brings, such as another version of its browser, is not looked at.

const memory = join(root, ".cache/passed-tests.json");

/**
 * Stands for what is the same for all tests; read when it is first asked for, after the set-up.
 * @type {string[] | undefined}
 */
let surroundings;

/** @param {string} test the path of its file, as in all that follows */
function hashTest(test) {
  surroundings ??= [
    process.version,
    hashFolder(join(root, "tests/support")),
    ...["package-lock.json", "vitest.config.ts"].map((path) =>
      readFileSync(join(root, path), "utf8"),
    ),
  ];
  return createHash("sha256")
    .update(JSON.stringify([surroundings, hashModule(test), hashPageFiles(test)]))
    .digest("hex");
}

/** @returns {Record<string, string>} */
const readMemory = () => (existsSync(memory) ? JSON.parse(readFileSync(memory, "utf8")) : {});

/**
 * The test files that have passed with all that they would run now. The others are taken to run next.
 */
export function findPassedTests() {
  const passed = readMemory();
  const tests = ["apps", "packages", "engines", "scripts", "tests"]
    .flatMap((folder) => listFolder(join(root, folder)))
    .filter((path) => /\.test\.tsx?$/.test(path));
  // Each of them is looked at now: what changes while tests run is not what they pass with.
  const isPassed = tests.map((test) => hashTest(test) === passed[test]);
  for (const [index, test] of tests.entries())
    if (!isPassed[index]) rmSync(getPageNotes(test), { force: true });
  return tests.filter((_, index) => isPassed[index]);
}

export const forgetPassedTests = () => rmSync(memory, { force: true });

/** @param {string[]} tests */
export function rememberPassedTests(tests) {
  const passed = Object.fromEntries(tests.map((test) => [test, hashTest(test)]));
  writeFileSync(memory, JSON.stringify({ ...readMemory(), ...passed }, null, 2));
}
