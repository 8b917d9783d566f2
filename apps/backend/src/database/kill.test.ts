import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { expect, onTestFinished, test } from "vitest";
import { openOwnBackend } from "../own-backend.ts";

const program = fileURLToPath(new URL("../test-support/save-until-killed.ts", import.meta.url));

/** `SIEVELAB_KILLS=60` looks harder. */
const kills = Number(process.env.SIEVELAB_KILLS ?? 4);

test("what was answered is there after a kill", { timeout: 600_000 }, async () => {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-kill-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const output: string[] = [];
  for (let round = 0; round < kills; round++) {
    const writer = spawn(process.execPath, ["--import", "tsx", program, folder]);
    writer.stdout.on("data", (data) => output.push(String(data)));
    await once(writer.stdout, "data");
    await setTimeout(Math.random() * 500);
    writer.kill("SIGKILL");
    await once(writer, "close");

    const backend = await openOwnBackend(folder, "sievelab");
    for (const fragment of output.join("").match(/^\w{6}$/gm) ?? []) {
      const request = new Request(`http://127.0.0.1/api/workspace/${fragment}/1`);
      expect((await backend.fetch(request)).status).toBe(200);
    }
    await backend.close();
  }
  console.log(`${output.join("").length / 7} saves outlived ${kills} kills.`);
});
