// @ts-check
// Runs before the application and notes which files of the built pages it reads.
import { promises } from "node:fs";
import { syncBuiltinESMExports } from "node:module";
import { notePageFile } from "../../scripts/passed-tests/page-notes.mjs";

const test = new URL(import.meta.url).searchParams.get("test") ?? "";
const { open } = promises;

promises.open = (path, ...options) => {
  if (`${path}`.includes("/apps/web/dist/")) notePageFile(test, `${path}`);
  return open(path, ...options);
};
syncBuiltinESMExports();
