// @ts-check
import { spawnSync } from "node:child_process";
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { delimiter, dirname, join } from "node:path";
import { findBrowser } from "../packages/desktop-host/src/system/find-program.mjs";
import { root, runStep } from "./run-step.mjs";

/** @typedef {{ name: string, isThere: () => boolean }} SystemPackage */

/** @param {string} command */
const onPath = (command) =>
  (process.env.PATH ?? "").split(delimiter).some((folder) => existsSync(join(folder, command)));

/**
 * A package that is there when its command is.
 * @param {string} command
 * @param {string} [name] of the package
 */
const commandOf = (command, name = command) => ({ name, isThere: () => onPath(command) });

/**
 * A package without a command. Each has a folder in the system's documentation; one that only stands for
 * the newest version of another is there when any version is.
 * @param {string} name
 * @param {RegExp} [versions]
 */
const libraryOf = (name, versions) => ({
  name,
  isThere: () =>
    versions
      ? readdirSync("/usr/share/doc").some((folder) => versions.test(folder))
      : existsSync(`/usr/share/doc/${name}`),
});

/**
 * A library for Cargo, which cannot fetch its own everywhere.
 * @param {string} name
 */
const crateOf = (name) => ({ name, isThere: () => !onPath("cargo") || libraryOf(name).isThere() });

const chromium = { name: "chromium", isThere: () => findBrowser() !== undefined };

/** For the pages, for file dialogs, and for the account that is signed in. */
const windowPackages = [chromium, commandOf("zenity"), commandOf("secret-tool", "libsecret-tools")];

/** Debian's packages, by what cannot do without them. */
export const systemPackages = {
  window: windowPackages,
  "team-window": windowPackages,
  server: [],
  tests: [
    chromium,
    // Opens a page in less time.
    commandOf("chromium-headless-shell"),
    libraryOf("postgresql"),
    // Generated programs run where their language is. These are small; Java, Go and Rust are not.
    commandOf("g++"),
    commandOf("python3"),
    commandOf("ruby"),
    commandOf("php", "php-cli"),
    commandOf("mcs", "mono-mcs"),
    libraryOf("libboost-regex-dev", /^libboost-regex[\d.]*-dev$/),
    libraryOf("libicu-dev"),
    crateOf("librust-regex-dev"),
    crateOf("librust-aho-corasick-dev"),
    crateOf("librust-memchr-dev"),
  ],
};

/** @typedef {keyof typeof systemPackages} Purpose */

/** Names the packages whose installation has begun and has not ended well. */
const begun = join(root, ".cache/set-up/system-packages");

/**
 * Names the packages that this machine lacks.
 * @param {Purpose} purpose
 */
function listMissing(purpose) {
  // What is only half installed can look complete.
  const isHalfDone = existsSync(begun) && spawnSync("dpkg", ["--audit"]).stdout?.length > 0;
  const brokenOff = isHalfDone ? readFileSync(begun, "utf8").split(" ") : [];
  /** @type {SystemPackage[]} */
  const packages = systemPackages[purpose];
  const absent = packages.filter(({ isThere }) => !isThere()).map(({ name }) => name);
  return [...new Set([...brokenOff, ...absent])];
}

/** @param {string[]} packages */
const installCommand = (packages) =>
  `apt-get update; apt-get install -y --no-install-recommends ${packages.join(" ")}`;

const isRoot = () => process.getuid?.() === 0;

/**
 * What a person types to run a command for the whole system.
 * @param {string} command
 */
export function asRoot(command) {
  if (isRoot()) return command;
  // Debian has no sudo where the administrator was given a password.
  return `${onPath("sudo") ? "sudo sh -c" : "su - -c"} "${command}"`;
}

/**
 * Whether the system's packages are there or can be installed; else prints the one command to run.
 * @param {Purpose} purpose
 */
export function canHaveSystemPackages(purpose) {
  const missing = listMissing(purpose);
  if (missing.length === 0) return true;
  if (!onPath("apt-get")) {
    console.log(
      `✗ This machine lacks ${missing.join(", ")}: install them with its package manager.`,
    );
    return false;
  }
  if (isRoot() || spawnSync("sudo", ["-n", "true"], { stdio: "ignore" }).status === 0) return true;
  console.log(`✗ Some system packages are missing. Run this once, then start again:
  ${asRoot(installCommand(missing))}`);
  return false;
}

/**
 * Installs what is missing.
 * @param {Purpose} purpose
 * @param {number} lock
 */
export async function installSystemPackages(purpose, lock) {
  const missing = listMissing(purpose);
  if (missing.length === 0) return true;
  mkdirSync(dirname(begun), { recursive: true });
  writeFileSync(begun, missing.join(" "));
  const [command = "", ...args] = [...(isRoot() ? [] : ["sudo", "-n"]), "sh", "-c"];
  // What was broken off must be ended first; another installation that goes on is waited for.
  const script = `export DEBIAN_FRONTEND=noninteractive
    dpkg --configure -a; ${installCommand(missing)} -o DPkg::Lock::Timeout=600`;
  const title = `System packages: ${missing.join(", ")}`;
  const ok = await runStep(title, command, [...args, script], { lock });
  if (ok) rmSync(begun);
  return ok;
}
