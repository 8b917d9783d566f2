// @ts-check
import { spawn } from "node:child_process";
import { join } from "node:path";
import { elapsed, root } from "./run-step.mjs";
import { setUp } from "./set-up.mjs";

/**
 * Does the missing set-up, then runs a program until it ends. Arguments and signals go on to it.
 * @param {import("./set-up.mjs").Program} program
 * @param {string} path of its built file
 */
export async function runProgram(program, path) {
  const start = performance.now();
  if (!(await setUp({ program }))) process.exit(1);
  console.log(`SieveLab starts (ready after ${elapsed(start)})`);
  const running = spawn(
    process.execPath,
    ["--enable-source-maps", join(root, path), ...process.argv.slice(2)],
    // npm starts scripts in the repository; files are named from where the person stands.
    { stdio: "inherit", cwd: process.env.INIT_CWD ?? process.cwd() },
  );
  for (const signal of /** @type {const} */ (["SIGINT", "SIGTERM"])) {
    process.on(signal, () => running.kill(signal));
  }
  running.on("close", (code) => process.exit(code ?? 1));
}
