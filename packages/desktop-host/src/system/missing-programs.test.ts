/*
 * Checks the advice against a PATH that holds nothing but three empty files.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { explainMissingProgram } from "./missing-programs.ts";

test("only who misses a program is told to install it, and all others with it", () => {
  const folder = mkdtempSync(join(tmpdir(), "programs-"));
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true });
  });
  for (const name of ["google-chrome", "apt", "sudo"]) {
    // Being executable is enough, as the search never runs what it finds.
    writeFileSync(join(folder, name), "", { mode: 0o755 });
  }
  vi.stubEnv("PATH", folder);
  vi.stubEnv("SIEVELAB_CHROMIUM", undefined);
  // Chromium is not listed, because `google-chrome` also counts as the browser.
  expect(explainMissingProgram("zenity")).toContain("sudo apt install zenity libsecret-tools");
  expect(explainMissingProgram("chromium")).toBe("");
});
