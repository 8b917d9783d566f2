import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { SharedStorage } from "./shared-storage.ts";

test("what no page could take in at its start is left out, and the rest stays", async () => {
  const folder = mkdtempSync(join(tmpdir(), "storage-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const path = join(folder, "local-storage.json");
  writeFileSync(path, JSON.stringify({ fill: "a".repeat(6e6), settings: "{}" }));
  const storage = new SharedStorage(path);
  storage.store("fill", "a".repeat(6e6));
  await storage.flush();
  expect(storage.entries()).toEqual([["settings", "{}"]]);
});
