// @ts-check
import { spawnSync } from "node:child_process";
import { mkdirSync, openSync } from "node:fs";
import { dirname } from "node:path";

/**
 * Waits until nobody else sets up here. The lock is an open file: it is free when this process and all to
 * whom it was handed over have closed it, or have ended in whatever way.
 * @param {string} path of the file
 */
export function takeSetUpLock(path) {
  mkdirSync(dirname(path), { recursive: true });
  const file = openSync(path, "w");
  /** @param {string[]} options */
  const lock = (...options) =>
    spawnSync("flock", [...options, "3"], { stdio: ["ignore", "ignore", "inherit", file] });
  if (lock("--nonblock").status === 1) {
    console.log("Another start does the set-up; this one goes on when that has ended.");
    lock();
  }
  return file;
}
