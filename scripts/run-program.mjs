// @ts-check
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { elapsed, root } from "./run-step.mjs";
import { setUp } from "./set-up.mjs";

/**
 * Does the missing set-up, then runs a program in this process. It gets the arguments.
 * @param {import("./set-up.mjs").Program} program
 * @param {string} path of its built file
 */
export async function runProgram(program, path) {
  const start = performance.now();
  if (!(await setUp({ program }))) process.exit(1);
  console.log(`SieveLab starts (ready after ${elapsed(start)})`);
  // npm starts scripts in the repository; files are named from where the person stands.
  process.chdir(process.env.INIT_CWD ?? process.cwd());
  process.setSourceMapsEnabled(true);
  await import(pathToFileURL(join(root, path)).href);
}
