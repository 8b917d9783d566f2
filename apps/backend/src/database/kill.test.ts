/*
 * Lets a separate process save to a fresh database, kills it at a random moment and checks that
 * each fragment it had printed is found in `versions`. The rounds share one database and one list
 * of output, so each also checks what earlier rounds were answered.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { expect, onTestFinished, test } from "vitest";
import { startPostgres } from "../test-support/start-postgres.ts";
import { openDatabase } from "./open-database.ts";

const program = fileURLToPath(new URL("../test-support/save-until-killed.ts", import.meta.url));

/** `SIEVELAB_KILLS=60` looks harder. */
const kills = Number(process.env.SIEVELAB_KILLS ?? 3);

function createFile() {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-kill-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return { address: join(folder, "workspaces.db"), crash: async () => {} };
}

function createPostgres() {
  const postgres = startPostgres();
  onTestFinished(postgres.stop);
  return postgres;
}

test.each([
  ["SQLite", createFile],
  ["PostgreSQL", createPostgres],
])("what was answered on %s is there after a kill", { timeout: 600_000 }, async (name, create) => {
  const { address, crash } = create();
  const output: string[] = [];
  for (let round = 0; round < kills; round++) {
    const writer = spawn(process.execPath, ["--import", "tsx", program, address], {
      stdio: ["ignore", "pipe", "ignore"],
    });
    // Listens before the kill, so that the event can't be missed.
    const closed = once(writer, "close");
    writer.stdout.on("data", (data) => output.push(String(data)));
    await once(writer.stdout, "data");
    await setTimeout(Math.random() * 500);
    // The database's own server, where there is one, ends in the middle of the saves.
    await crash();
    // Null while the writer still runs: one that had ended by itself would make the kill prove
    // nothing.
    expect(writer.exitCode).toBe(null);
    writer.kill("SIGKILL");
    await closed;

    // Only whole lines of six characters count; a shorter one, cut off by the kill, was not fully
    // answered.
    const answered = output.join("").match(/^\w{6}$/gm) ?? [];
    const database = await openDatabase(address);
    const rows = await database.selectFrom("versions").select("fragment").execute();
    await database.destroy();
    const kept = new Set(rows.map((row) => row.fragment));
    expect(answered.filter((fragment) => !kept.has(fragment))).toEqual([]);
  }
  // Six characters and a line break make seven for each save: 210 characters are 30 saves.
  console.log(`${name}: ${output.join("").length / 7} saves outlived ${kills} kills.`);
});
