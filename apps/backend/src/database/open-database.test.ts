/*
 * Checks that openDatabase copes with servers starting at once and with a start that fails
 * halfway, and that inTransaction repeats work lost to a conflict. The first two tests take an
 * empty but readable users table as the sign that a database came up.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Kysely, sql } from "kysely";
import { expect, onTestFinished, test } from "vitest";
import { startPostgres } from "../test-support/start-postgres.ts";
import { inTransaction, openDatabase } from "./open-database.ts";
import { useFile } from "./use-file.ts";

test("servers that start together on an empty database all come up", async () => {
  const { address, stop } = startPostgres();
  onTestFinished(stop);
  const databases = await Promise.all(Array.from({ length: 4 }, () => openDatabase(address)));
  const counts = databases.map((database) => database.selectFrom("users").selectAll().execute());
  expect(await Promise.all(counts)).toEqual([[], [], [], []]);
  for (const database of databases) await database.destroy();
});

test("tables in a file whose making was broken off are made at the next start", async () => {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-database-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const path = join(folder, "workspaces.db");
  // Goes through useFile alone, since openDatabase would make the tables itself and leave nothing
  // to break off.
  const run = async (statement: string) => {
    const database = new Kysely({ dialect: await useFile(path) });
    await sql.raw(statement).execute(database);
    await database.destroy();
  };
  await run("create table votes (stands_in_the_way)");
  await expect(openDatabase(path)).rejects.toThrow("votes already exists");
  await run("drop table votes");
  // Comes up only if the failed start left no tables behind that would stand in the way again.
  const database = await openDatabase(path);
  expect(await database.selectFrom("users").selectAll().execute()).toEqual([]);
  await database.destroy();
});

test("a transaction that lost against another one comes again", async () => {
  const database = await openDatabase(":memory:");
  onTestFinished(() => database.destroy());
  let attempts = 0;
  const result = await inTransaction(database, async () => {
    attempts++;
    // 40P01 is PostgreSQL's code for a deadlock. Attempts 1 and 2 throw it and the third returns,
    // so the count ends at 3.
    if (attempts < 3) throw Object.assign(new Error("deadlock detected"), { code: "40P01" });
    return "done";
  });
  expect([result, attempts]).toEqual(["done", 3]);
});
