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
 * Runs a command quietly and prints one line when it ends; a failing command shows its last lines.
 * @param {string} title what the step does, as a person would say it
 * @param {string} command
 * @param {string[]} args
 * @param {{ loud?: boolean, reportAfter?: Promise<unknown>, env?: NodeJS.ProcessEnv, lock?: number, trouble?: string }} [options]
 *   `loud` passes the output through; `reportAfter` is a loud step that must end before this one speaks;
 *   `lock` is an open file that the command holds as long as it runs; `trouble` is what a command writes that fails but
 *   doesn't say so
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
