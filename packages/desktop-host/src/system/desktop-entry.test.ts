/*
 * Registers a made-up program and checks the desktop entry, the default for its scheme and the
 * warning when that fails. Environment variables point into a temporary folder, and createFolder
 * undoes both when the test ends, even if it fails.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { registerProgram } from "./desktop-entry.ts";

const program = { name: "Test", scheme: "test", icon: "/icon.png", windowClass: "test-window" };

function createFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "entry-"));
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true });
  });
  return folder;
}

test("the desktop starts a packaged program by its file, wherever that lies", async () => {
  const folder = createFolder();
  // Takes the place of the real xdg-mime, as its folder comes first in PATH, and writes down its
  // arguments for the last check.
  writeFileSync(join(folder, "xdg-mime"), `#!/bin/sh\necho "$*" > "${folder}/default"\n`, {
    mode: 0o755,
  });
  vi.stubEnv("PATH", `${folder}:${process.env.PATH}`);
  vi.stubEnv("XDG_DATA_HOME", folder);
  vi.stubEnv("XDG_CONFIG_HOME", "");
  await registerProgram({ ...program, packageFile: "/home/ada/$apps/Test (1)" });
  const entry = readFileSync(join(folder, "applications/test.desktop"), "utf8").split("\n");
  // The entry holds two backslashes before the dollar sign: one escapes it inside the quotes, the
  // other escapes that backslash. TryExec takes the bare path.
  expect(entry).toEqual(
    expect.arrayContaining([
      'Exec="/home/ada/\\\\$apps/Test (1)" %U',
      "TryExec=/home/ada/$apps/Test (1)",
      "Icon=/icon.png",
      "StartupWMClass=test-window",
    ]),
  );
  expect(readFileSync(join(folder, "default"), "utf8")).toBe(
    "default test.desktop x-scheme-handler/test\n",
  );
});

test("a program that cannot join the desktop's menu goes on without it", async () => {
  const file = join(createFolder(), "file");
  writeFileSync(file, "");
  // A file stands where a folder is needed, so nothing can be created below it.
  vi.stubEnv("XDG_DATA_HOME", file);
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  await registerProgram(program);
  expect(warn).toHaveBeenCalledOnce();
});
