// @ts-check
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { runStep } from "./run-step.mjs";

/** Each purpose needs all that those before it need. */
const purposes = /** @type {const} */ (["server", "window", "tests"]);

/** @typedef {typeof purposes[number]} Purpose */

/**
 * What the programs and their build call, with the Debian package that brings it.
 * @type {{ package: string, command?: string, file?: string, for: Purpose }[]}
 */
const needs = [
  { package: "chromium", command: "chromium", for: "window" },
  { package: "zenity", command: "zenity", for: "window" },
  { package: "libsecret-tools", command: "secret-tool", for: "window" },
  { package: "chromium-headless-shell", command: "chromium-headless-shell", for: "tests" },
  { package: "postgresql", file: "/usr/lib/postgresql", for: "tests" },
  // Generated programs are run where a machine can: these are small. Java, Go and Rust's compiler are not.
  { package: "g++", command: "g++", for: "tests" },
  { package: "python3", command: "python3", for: "tests" },
  { package: "ruby", command: "ruby", for: "tests" },
  { package: "php-cli", command: "php", for: "tests" },
  {
    package: "libboost-regex1.81-dev",
    file: "/usr/lib/x86_64-linux-gnu/libboost_regex.so",
    for: "tests",
  },
  { package: "libicu-dev", file: "/usr/include/unicode/utypes.h", for: "tests" },
  {
    package: "librust-regex-dev librust-aho-corasick-dev librust-memchr-dev",
    file: "/usr/share/doc/librust-aho-corasick-dev",
    for: "tests",
  },
];

/** @param {string} command */
function onPath(command) {
  return (process.env.PATH ?? "")
    .split(delimiter)
    .some((folder) => existsSync(join(folder, command)));
}

/**
 * Names the packages that this machine lacks.
 * @param {Purpose} purpose
 */
function missingPackages(purpose) {
  const met = purposes.slice(0, purposes.indexOf(purpose) + 1);
  return needs
    .filter((need) => met.includes(need.for))
    .filter((need) => (need.command ? !onPath(need.command) : !existsSync(need.file ?? "")))
    .map((need) => need.package);
}

/** @param {string[]} packages */
const installCommand = (packages) =>
  `apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y ${packages.join(" ")}`;

const isRoot = () => process.getuid?.() === 0;

/**
 * Whether the system's packages are there or can be installed; else prints the one command to run.
 * @param {Purpose} purpose
 */
export function canHaveSystemPackages(purpose) {
  const missing = missingPackages(purpose);
  if (missing.length === 0) return true;
  if (!onPath("apt-get")) {
    console.log(
      `✗ This machine lacks ${missing.join(", ")}: install them with its package manager.`,
    );
    return false;
  }
  if (isRoot() || spawnSync("sudo", ["-n", "true"], { stdio: "ignore" }).status === 0) return true;
  console.log(`✗ Some system packages are missing. Run this once, then start again:
  sudo sh -c "${installCommand(missing)}"`);
  return false;
}

/**
 * Installs what is missing.
 * @param {Purpose} purpose
 */
export async function installSystemPackages(purpose) {
  const missing = missingPackages(purpose);
  if (missing.length === 0) return true;
  const [command = "", ...args] = [...(isRoot() ? [] : ["sudo", "-n"]), "sh", "-c"];
  const title = `System packages: ${missing.join(", ")}`;
  return runStep(title, command, [...args, installCommand(missing)]);
}
