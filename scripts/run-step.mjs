// @ts-check
import { spawn } from "node:child_process";
import { fileURLToPath } from "node:url";

/** The repository's folder. */
export const root = fileURLToPath(new URL("..", import.meta.url));

const TAIL = 60;

/** @param {number} since milliseconds, from `performance.now()` */
export function elapsed(since) {
  return `${((performance.now() - since) / 1000).toFixed(1)} s`;
}

/**
 * Runs a command quietly and prints one line when it ends; a failing command shows its last lines.
 * @param {string} title what the step does, as a person would say it
 * @param {string} command
 * @param {string[]} args
 * @param {{ loud?: boolean, env?: NodeJS.ProcessEnv }} [options] `loud` passes the output through
 * @returns {Promise<boolean>} whether the command succeeded
 */
export async function runStep(title, command, args, { loud = false, env } = {}) {
  const start = performance.now();
  if (process.stdout.isTTY && !loud) process.stdout.write(`  ${title} …`);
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
  if (process.stdout.isTTY && !loud) process.stdout.write("\r\u001b[K");
  console.log(`${ok ? "✓" : "✗"} ${title} (${elapsed(start)})`);
  if (!ok && !loud) console.log(output.trimEnd().split("\n").slice(-TAIL).join("\n"));
  return ok;
}
