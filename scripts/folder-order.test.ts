import { existsSync, readdirSync, readFileSync } from "node:fs";
import { dirname, join, normalize } from "node:path";
import { expect, test } from "vitest";
import { listFiles } from "./list-files.ts";
import { root } from "./run-step.mjs";

/**
 * The folders of the pages, also those still to come. Each may use those before it, and of them what
 * their index offers.
 */
const pageFolders = [
  "ui",
  "engines",
  "page",
  "store",
  "shortcuts",
  "connections",
  "bridge",
  "regex-display",
  "explanation",
  "match-information",
  "frame",
  "fullscreen",
  "editor",
  "exports",
  "substitution",
  "unit-tests",
  "quickref",
  "tools",
  "analysis",
  "pipeline",
  "assistant",
  "account",
  "library",
  "workbench",
  "quiz",
  "dialogs",
  "shell",
];

/** What stands beside the folders of code. */
const otherFolders = ["dist", "node_modules", "public"];

/** Tests, benchmarks and what they show may look behind an index and call the applications. */
const testFile = /\.(test|fixture)\.tsx?$|\/bench\.ts$|\/engine-comparison\//;

/** The files that a folder's own files import by path, as pairs of importer and imported. */
function listImports(folder: string): [from: string, to: string][] {
  return listFiles(folder)
    .filter((path) => /\.tsx?$/.test(path) && !testFile.test(path))
    .flatMap((from) => {
      const imports = readFileSync(join(root, from), "utf8").matchAll(/"(\.\.?\/[^"]+\.tsx?)"/g);
      return [...imports].map(([, path = ""]): [string, string] => [
        from,
        normalize(join(dirname(from), path)),
      ]);
    });
}

test("every folder of the pages has its place in their order", () => {
  const folders = readdirSync(join(root, "apps/web"), { withFileTypes: true })
    .filter((entry) => entry.isDirectory() && !otherFolders.includes(entry.name))
    .map((entry) => entry.name);
  expect(folders.filter((name) => !pageFolders.includes(name))).toEqual([]);
});

const presentFolders = pageFolders.filter((name) => existsSync(join(root, "apps/web", name)));

test.each(presentFolders)("the pages' folder %s uses only what stands before it", (name) => {
  const folder = `apps/web/${name}`;
  const usable = pageFolders.slice(0, pageFolders.indexOf(name));
  const outside = listImports(folder).filter(([, to]) => !to.startsWith(`${folder}/`));
  const wrong = outside.filter(
    ([, to]) =>
      to.startsWith("apps/") &&
      !(to.endsWith("/index.ts") && usable.some((used) => to.startsWith(`apps/web/${used}/`))),
  );
  expect(wrong).toEqual([]);
});

test.each(["packages", "engines"])("%s know no application", (folder) => {
  expect(listImports(folder).filter(([, to]) => !to.startsWith(`${folder}/`))).toEqual([]);
});
