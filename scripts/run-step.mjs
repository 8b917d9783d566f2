// @ts-check
import { spawn } from "node:child_process";
import { fileURLToPath } from "node:url";

/** The repository's folder. */
export const root = fileURLToPath(new URL("..", import.meta.url));

const TAIL = 60;

/** The titles of the quiet steps that go on, side by side. */
const running = new Set();

function showRunning() {
  if (!process.stdout.isTTY) return;
  process.stdout.write(`\r\u001b[K${running.size > 0 ? `  ${[...running].join(", ")} …` : ""}`);
}

/** @param {number} since milliseconds, from `performance.now()` */
export function elapsed(since) {
  return `${((performance.now() - since) / 1000).toFixed(1)} s`;
}

/**
 * @typedef {object} StepOptions
 * @property {boolean} [loud] passes the output through
 * @property {Promise<unknown>} [reportAfter] a loud step that must end before this one speaks
 * @property {NodeJS.ProcessEnv} [env] beside the present one
 * @property {number} [lock] an open file that the command holds as long as it runs
 * @property {string} [trouble] is written by a command that fails but ends as if all were well
 */

/**
 * Runs a command quietly and prints one line when it ends; a failing command shows its last lines.
 * @param {string} title what the step does, as a person would say it
 * @param {string} command
 * @param {string[]} args
 * @param {StepOptions} [options]
 * @returns {Promise<boolean>} whether the command succeeded
 */
export async function runStep(title, command, args, options = {}) {
  const { loud = false, reportAfter, env, lock, trouble } = options;
  const start = performance.now();
  const isShown = !loud && !reportAfter;
  if (isShown) running.add(title);
  showRunning();
  const output = loud ? "inherit" : "pipe";
  const child = spawn(command, args, {
    cwd: root,
    env: { ...process.env, ...env },
    stdio: [loud ? "inherit" : "ignore", output, output, lock],
  });
  let messages = "";
  child.stdout?.on("data", (text) => {
    messages += text;
  });
  child.stderr?.on("data", (text) => {
    messages += text;
  });
  const ok = await new Promise((resolve) => {
    child.on("error", (error) => {
      messages += error.message;
      resolve(false);
    });
    child.on("close", (code) => resolve(code === 0 && !(trouble && messages.includes(trouble))));
  });
  const time = elapsed(start);
  await reportAfter;
  running.delete(title);
  if (process.stdout.isTTY) process.stdout.write("\r\u001b[K");
  console.log(`${ok ? "✓" : "✗"} ${title} (${time})`);
  if (!ok && !loud) console.log(messages.trimEnd().split("\n").slice(-TAIL).join("\n"));
  showRunning();
  return ok;
}
