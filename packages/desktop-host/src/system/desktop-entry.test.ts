import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { registerProgram } from "./desktop-entry.ts";

test("the desktop starts a packaged program by its file, wherever that lies", async () => {
  const folder = mkdtempSync(join(tmpdir(), "entry-"));
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true });
  });
  writeFileSync(join(folder, "xdg-mime"), `#!/bin/sh\necho "$*" > "${folder}/default"\n`, {
    mode: 0o755,
  });
  vi.stubEnv("PATH", `${folder}:${process.env.PATH}`);
  vi.stubEnv("XDG_DATA_HOME", folder);
  vi.stubEnv("XDG_CONFIG_HOME", "");
  await registerProgram({
    name: "Test",
    scheme: "test",
    packageFile: "/home/ada/$apps/Test (1)",
    icon: "/icon.png",
    windowClass: "test-window",
  });
  const entry = readFileSync(join(folder, "applications/test.desktop"), "utf8").split("\n");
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
