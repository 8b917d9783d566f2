import { expect, onTestFinished, test } from "vitest";
import { startPostgres } from "../test-support/start-postgres.ts";
import { inTransaction, openDatabase } from "./open-database.ts";

test("servers that start together on an empty database all come up", async () => {
  const { address, stop } = startPostgres();
  onTestFinished(stop);
  const databases = await Promise.all(Array.from({ length: 4 }, () => openDatabase(address)));
  const counts = databases.map((database) => database.selectFrom("users").selectAll().execute());
  expect(await Promise.all(counts)).toEqual([[], [], [], []]);
  for (const database of databases) await database.destroy();
});

test("a transaction that lost against another one comes again", async () => {
  const database = await openDatabase(":memory:");
  onTestFinished(() => database.destroy());
  let attempts = 0;
  const result = await inTransaction(database, async () => {
    attempts++;
    if (attempts < 3) throw Object.assign(new Error("deadlock detected"), { code: "40P01" });
    return "done";
  });
  expect([result, attempts]).toEqual(["done", 3]);
});
