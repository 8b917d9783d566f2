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
 * @param {{ loud?: boolean, env?: NodeJS.ProcessEnv, reportAfter?: Promise<unknown> }} [options]
 *   `loud` passes the output through; `reportAfter` is a loud step that must end before this one speaks
 * @returns {Promise<boolean>} whether the command succeeded
 */
export async function runStep(title, command, args, { loud = false, env, reportAfter } = {}) {
  const start = performance.now();
  const isShown = !loud && !reportAfter;
  if (isShown) running.add(title);
  showRunning();
  const child = spawn(command, args, {
    cwd: root,
    env: { ...process.env, ...env },
    stdio: loud ? "inherit" : ["ignore", "pipe", "pipe"],
  });
  let output = "";
  child.stdout?.on("data", (text) => {
    output += text;
  });
  child.stderr?.on("data", (text) => {
    output += text;
  });
  const ok = await new Promise((resolve) => {
    child.on("error", (error) => {
      output += error.message;
      resolve(false);
    });
    child.on("close", (code) => resolve(code === 0));
  });
  const time = elapsed(start);
  await reportAfter;
  running.delete(title);
  if (process.stdout.isTTY) process.stdout.write("\r\u001b[K");
  console.log(`${ok ? "✓" : "✗"} ${title} (${time})`);
  if (!ok && !loud) console.log(output.trimEnd().split("\n").slice(-TAIL).join("\n"));
  showRunning();
  return ok;
}
