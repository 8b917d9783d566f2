import { spawn } from "node:child_process";
import { once } from "node:events";
import { closeSync, existsSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { takeSetUpLock } from "./set-up-lock.mjs";

/** A start whose set-up runs a command, to which it hands over the lock. */
const start = `
  import { spawn } from "node:child_process";
  import { takeSetUpLock } from "${new URL("set-up-lock.mjs", import.meta.url).href}";
  const lock = takeSetUpLock("lock");
  spawn("sh", ["-c", "sleep 1; touch finished"], { stdio: ["ignore", "ignore", "ignore", lock] });
  console.log("running");
`;

test("a set-up waits for what a killed start has left running", async () => {
  const folder = mkdtempSync(join(tmpdir(), "set-up-lock-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const killed = spawn(process.execPath, ["--input-type=module", "--eval", start], { cwd: folder });
  await once(killed.stdout, "data");
  killed.kill("SIGKILL");
  closeSync(takeSetUpLock(join(folder, "lock")));
  expect(existsSync(join(folder, "finished"))).toBe(true);
});
