// @ts-check
// `npm start`: does the missing set-up, then opens the window. Arguments go on to the program.
import { spawn } from "node:child_process";
import { join } from "node:path";
import { elapsed, root } from "./run-step.mjs";
import { setUp } from "./set-up.mjs";

const start = performance.now();
if (!(await setUp())) process.exit(1);
console.log(`SieveLab starts (ready after ${elapsed(start)})`);

const program = spawn(
  process.execPath,
  ["--enable-source-maps", join(root, "apps/desktop/dist/main.js"), ...process.argv.slice(2)],
  // npm starts scripts in the repository; files are named from where the person stands.
  { stdio: "inherit", cwd: process.env.INIT_CWD ?? process.cwd() },
);
for (const signal of /** @type {const} */ (["SIGINT", "SIGTERM"])) {
  process.on(signal, () => program.kill(signal));
}
program.on("close", (code) => process.exit(code ?? 1));
