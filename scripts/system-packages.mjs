// @ts-check
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { runStep } from "./run-step.mjs";

/**
 * What the program and its build call, with the Debian package that brings it.
 * @type {{ package: string, command?: string, file?: string, forTests?: boolean }[]}
 */
const needs = [
  { package: "chromium", command: "chromium" },
  { package: "zenity", command: "zenity" },
  { package: "libsecret-tools", command: "secret-tool" },
  { package: "mono-mcs", command: "mcs" },
  { package: "libboost1.81-dev", file: "/usr/include/boost/regex.hpp" },
  // The embedded database compiles itself where its ready-made program cannot be fetched.
  { package: "g++", command: "g++" },
  { package: "make", command: "make" },
  { package: "python3", command: "python3" },
  { package: "postgresql", file: "/usr/lib/postgresql", forTests: true },
  // Generated programs are run where a machine can: these are small. Java, Go and Rust's compiler are not.
  { package: "ruby", command: "ruby", forTests: true },
  { package: "php-cli", command: "php", forTests: true },
  {
    package: "libboost-regex1.81-dev",
    file: "/usr/lib/x86_64-linux-gnu/libboost_regex.so",
    forTests: true,
  },
  { package: "libicu-dev", file: "/usr/include/unicode/utypes.h", forTests: true },
  {
    package: "librust-regex-dev librust-aho-corasick-dev librust-memchr-dev",
    file: "/usr/share/doc/librust-aho-corasick-dev",
    forTests: true,
  },
];

/** @param {string} command */
function onPath(command) {
  return (process.env.PATH ?? "")
    .split(delimiter)
    .some((folder) => existsSync(join(folder, command)));
}

/**
 * Names the packages that this machine lacks: the program's, or those that only its tests call.
 * @param {boolean} forTests
 */
function missingPackages(forTests) {
  return needs
    .filter((need) => (need.forTests ?? false) === forTests)
    .filter((need) => (need.command ? !onPath(need.command) : !existsSync(need.file ?? "")))
    .map((need) => need.package);
}

/** @param {string[]} packages */
const installCommand = (packages) =>
  `apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y ${packages.join(" ")}`;

const isRoot = () => process.getuid?.() === 0;

/**
 * Whether the system's packages are there or can be installed; else prints the one command to run.
 * @param {boolean} withTests
 */
export function canHaveSystemPackages(withTests) {
  const missing = [...missingPackages(false), ...(withTests ? missingPackages(true) : [])];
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
 * Installs what is missing of the program's packages, or of those that only its tests call.
 * @param {boolean} forTests
 */
export async function installSystemPackages(forTests) {
  const missing = missingPackages(forTests);
  if (missing.length === 0) return true;
  const [command = "", ...args] = [...(isRoot() ? [] : ["sudo", "-n"]), "sh", "-c"];
  const title = `System packages: ${missing.join(", ")}`;
  return runStep(title, command, [...args, installCommand(missing)]);
}

/** Whether npm packages can be compiled already, as one of them must be. */
export const hasCompiler = () => ["g++", "make", "python3"].every(onPath);
