// @ts-check
import { closeSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { root, runStep } from "./run-step.mjs";
import { takeSetUpLock } from "./set-up-lock.mjs";
import { isStampValid, listSources, writeStamp } from "./stamps.mjs";
import { asRoot, canHaveSystemPackages, installSystemPackages } from "./system-packages.mjs";

/**
 * Something that must exist before a program runs. It is made again when one of its inputs has
 * changed since its last success, of which the stamp tells.
 * @typedef {{
 *   title: string, stamp: string, inputs: string[], command: string[], env?: NodeJS.ProcessEnv,
 *   trouble?: string,
 * }} Step
 */

/** @type {Step} */
const npmPackages = {
  title: "npm packages",
  // Goes with the folder that it vouches for.
  stamp: "node_modules/.complete",
  inputs: ["package-lock.json"],
  // It starts from an empty folder: what is left of an attempt that was broken off looks complete to npm.
  command: ["npm", "ci", "--no-audit", "--no-fund"],
  // On a full disk it leaves files empty, and ends as if all were well.
  trouble: "TAR_ENTRY_ERROR",
};

/**
 * Builds may run side by side, such as this one beside `npm run dev`: who empties the folder last
 * fills it.
 * @param {string} application
 */
const buildWithVite = (application) => ["npx", "vite", "build", application, "--bypass-lock"];

/** @type {Step} */
const pages = {
  title: "Pages",
  stamp: ".cache/set-up/pages",
  inputs: ["apps/web", "packages", "engines", "scripts/licences", "package-lock.json"],
  command: buildWithVite("apps/web"),
};

/** @type {Step} */
const shell = {
  title: "Desktop shell",
  stamp: ".cache/set-up/shell",
  inputs: ["apps/desktop", "apps/backend", "packages", "engines", "package-lock.json"],
  command: buildWithVite("apps/desktop"),
};

/** @type {Step} */
const teamShell = {
  ...shell,
  title: "Desktop shell for a team",
  stamp: ".cache/set-up/team-shell",
  command: [...shell.command, "--outDir", ".cache"],
  env: { SIEVELAB_EDITION: "enterprise" },
};

/** @type {Step} */
const server = {
  title: "Server",
  stamp: ".cache/set-up/server",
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

/**
 * Does a step unless it is done.
 * @param {Step} step
 * @param {number} lock
 */
async function complete(step, lock) {
  const path = join(root, step.stamp);
  const sources = step.inputs.flatMap((input) => listSources(join(root, input)));
  if (isStampValid(path, sources)) return true;
  // What is broken off half-way must not count as done.
  rmSync(path, { force: true });
  // The stamp takes the time at which the step began: a change made meanwhile counts as new.
  const begun = new Date();
  const { title, env, trouble } = step;
  const [command = "", ...args] = step.command;
  if (!(await runStep(title, command, args, { env, trouble, lock }))) return false;
  writeStamp(path, sources, begun);
  return true;
}

/**
 * Tests name what they need of the pages, so only their sources tell whether all of it is there.
 * @param {number} lock
 */
const buildTestPages = (lock) =>
  runStep("Pages of the tests", "npx", ["tsx", "tests/support/build-page-sources.ts"], { lock });

/** Tells at once what npm only warns of, and what packages fail of in riddles. */
function hasNode() {
  const { engines } = JSON.parse(readFileSync(join(root, "package.json"), "utf8"));
  const oldest = engines.node.replace(">=", "");
  const isNew = process.versions.node.localeCompare(oldest, "en", { numeric: true }) >= 0;
  if (!isNew) {
    console.log(`✗ SieveLab needs Node ${oldest} or newer. Run this once, then start again:
  ${asRoot("npm install --global node")}`);
  }
  return isNew;
}

/** @param {(boolean | Promise<boolean>)[]} steps */
const all = async (...steps) => (await Promise.all(steps)).every(Boolean);

/**
 * Does the set-up that a program still lacks; says nothing when all is there. Tests need more than the
 * program.
 * @param {{ program?: Program, forTests?: boolean }} [options]
 */
export async function setUp({ program = "window", forTests = false } = {}) {
  const purpose = forTests ? "tests" : program;
  if (!hasNode() || !canHaveSystemPackages(purpose)) return false;
  const lock = takeSetUpLock(join(root, ".cache/set-up/lock"));
  try {
    const systemPackages = installSystemPackages(purpose, lock);
    const isBuilt =
      (await complete(npmPackages, lock)) &&
      (await all(
        ...programs[program].map((step) => complete(step, lock)),
        !forTests || buildTestPages(lock),
      ));
    return (await systemPackages) && isBuilt;
  } finally {
    closeSync(lock);
  }
}
