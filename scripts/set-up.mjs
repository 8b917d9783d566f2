// @ts-check
import { existsSync } from "node:fs";
import { join } from "node:path";
import { root, runStep } from "./run-step.mjs";
import { isStampValid, listSources, writeStamp } from "./stamps.mjs";
import { canHaveSystemPackages, installSystemPackages } from "./system-packages.mjs";

/**
 * Something that must exist before a program runs. It is made again when one of its inputs has
 * changed since its last success.
 * @typedef {{
 *   name: string, title: string, inputs: string[], command: string[],
 *   writesInputs?: boolean, loud?: boolean, env?: NodeJS.ProcessEnv,
 * }} Step
 */

/** @type {Step} */
const npmPackages = {
  name: "npm-packages",
  title: "npm packages",
  inputs: ["package-lock.json"],
  // npm writes the lock file anew, also when nothing in it changed.
  writesInputs: true,
  // "ci" starts from an empty folder; a later change of the lock file needs only the difference.
  command: [
    "npm",
    existsSync(join(root, "node_modules")) ? "install" : "ci",
    "--no-audit",
    "--no-fund",
  ],
};

/**
 * Builds may run side by side, such as this one beside `npm run dev`: who empties the folder last
 * fills it.
 * @param {string} application
 */
const buildWithVite = (application) => ["npx", "vite", "build", application, "--bypass-lock"];

/** @type {Step} */
const pages = {
  name: "pages",
  title: "Pages",
  inputs: ["apps/web", "packages", "engines", "scripts/licences", "package-lock.json"],
  command: buildWithVite("apps/web"),
};

/** @type {Step} */
const shell = {
  name: "shell",
  title: "Desktop shell",
  inputs: ["apps/desktop", "apps/backend", "packages", "engines", "package-lock.json"],
  command: buildWithVite("apps/desktop"),
};

/** @type {Step} */
const teamShell = {
  ...shell,
  name: "team-shell",
  title: "Desktop shell for a team",
  command: [...shell.command, "--outDir", ".cache"],
  env: { SIEVELAB_EDITION: "enterprise" },
};

/** @type {Step} */
const server = {
  name: "server",
  title: "Server",
  inputs: ["apps/backend", "packages", "engines", "package-lock.json"],
  command: buildWithVite("apps/backend"),
};

/**
 * What each program needs beside npm packages.
 * @satisfies {Record<string, Step[]>}
 */
const programs = {
  window: [pages, shell],
  "team-window": [pages, teamShell],
  server: [server],
};

/** @typedef {keyof typeof programs} Program */

const stamps = join(root, ".cache/set-up");

/**
 * Does a step unless it is done.
 * @param {Step} step
 */
async function complete(step) {
  const stamp = join(stamps, step.name);
  const sources = step.inputs.flatMap((path) => listSources(join(root, path)));
  if (isStampValid(stamp, sources)) return true;
  // The stamp takes the time at which the step began: a change made meanwhile counts as new.
  const begun = new Date();
  const { title, loud, env } = step;
  const [command = "", ...args] = step.command;
  if (!(await runStep(title, command, args, { loud, env }))) return false;
  writeStamp(stamp, sources, step.writesInputs ? new Date() : begun);
  return true;
}

/** Tests name what they need of the pages, so only their sources tell whether all of it is there. */
const buildTestPages = () =>
  runStep("Pages of the tests", "npx", ["tsx", "tests/support/build-page-sources.ts"]);

/** @param {(boolean | Promise<boolean>)[]} steps */
const all = async (...steps) => (await Promise.all(steps)).every(Boolean);

/**
 * Does the set-up that a program still lacks; says nothing when all is there. Tests need more than the
 * program.
 * @param {{ program?: Program, forTests?: boolean }} [options]
 */
export async function setUp({ program = "window", forTests = false } = {}) {
  const purpose = program === "server" ? "server" : "window";
  if (!canHaveSystemPackages(forTests ? "tests" : purpose)) return false;
  const systemPackages = installSystemPackages(purpose);
  if (!(await all(systemPackages, complete(npmPackages)))) return false;
  const testPackages = !forTests || installSystemPackages("tests");
  return all(...programs[program].map(complete), testPackages, !forTests || buildTestPages());
}
