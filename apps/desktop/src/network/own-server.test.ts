/*
 * Drives `OwnServer` through `send`, with the backend that it loads itself and real folders on
 * disk. The tests cover which requests stay inside the program, cancelling, trying again after a
 * failure, and what the user is told about a damaged or newer database. The backend opens at the
 * first request, so a test has to send one before there is a database to change or a warning to
 * collect.
 */
import { existsSync, readFileSync, statSync, truncateSync, writeFileSync } from "node:fs";
import { rm } from "node:fs/promises";
import { join } from "node:path";
import { Database } from "@appthreat/sqlite3";
import { expect, onTestFinished, test } from "vitest";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { OWN_ORIGIN, OwnServer } from "./own-server.ts";

/**
 * Closes the server when the test ends, also when it fails. One that never opened has nothing to
 * close.
 */
function createServer(folder: string, warn = (_: string) => {}): OwnServer {
  const server = new OwnServer(folder, warn);
  onTestFinished(() => server.close());
  return server;
}

test("requests for the own origin are answered here, from a folder that nobody else reads", async () => {
  const folder = join(createTestFolder(), "server");
  // `send` is an arrow function on the instance, so it keeps its `this` when taken out like this.
  const { send } = createServer(folder);
  const answer = await send(`${OWN_ORIGIN}/api/session`, {});
  expect(await answer.json()).toMatchObject({ user: { signedIn: false } });
  // The mask drops the bits for the file type and leaves the permissions: all for the owner, none
  // for group and others.
  expect(statSync(folder).mode & 0o777).toBe(0o700);
  // Another port is another origin, so this goes to the global `fetch`, whose own message appears
  // here.
  await expect(send("http://127.0.0.1:9/api/session", {})).rejects.toThrow("fetch failed");
});

test("a cancelled request fails at once", async () => {
  const { send } = createServer(createTestFolder());
  // The signal is aborted before `send` sees it, so no abort event will follow, and `send` has to
  // look at `signal.aborted` itself.
  const signal = AbortSignal.abort();
  const answer = send(`${OWN_ORIGIN}/api/session`, { signal });
  await expect(answer).rejects.toMatchObject({ name: "AbortError" });
});

test("a server that could not open is tried again, and the user is told once", async () => {
  const folder = join(createTestFolder(), "server");
  // A plain file where the folder belongs makes opening fail.
  writeFileSync(folder, "in the way");
  const warnings: string[] = [];
  const { send } = createServer(folder, (warning) => warnings.push(warning));
  await expect(send(`${OWN_ORIGIN}/api/session`, {})).rejects.toThrow();
  await expect(send(`${OWN_ORIGIN}/api/session`, {})).rejects.toThrow();
  // Two failed requests give one warning, because the failure stays known until an opening
  // succeeds.
  expect(warnings).toEqual([expect.stringContaining(folder)]);
  await rm(folder);
  // The same server opens now, since a failed attempt is not kept as its backend.
  expect((await send(`${OWN_ORIGIN}/api/session`, {})).status).toBe(200);
});

test.each<[damage: string, change: (file: string) => unknown]>([
  ["emptied", (file) => truncateSync(file)],
  ["filled with zeros", (file) => writeFileSync(file, Buffer.alloc(8192))],
  ["cut in half", (file) => truncateSync(file, statSync(file).size / 2)],
  [
    "scrambled",
    (file) => {
      const bytes = readFileSync(file);
      // Overwrites 4096 bytes from the middle on, so the start of the file and its length stay as
      // they were.
      writeFileSync(file, bytes.fill(7, bytes.length / 2, bytes.length / 2 + 4096));
    },
  ],
])("saved workspaces that are %s are kept aside, and the user is told", async (_, change) => {
  const folder = join(createTestFolder(), "server");
  // Made without `createServer` because it must be closed before its file is damaged, not at the
  // end of the test.
  const first = new OwnServer(folder, () => {});
  expect((await first.send(`${OWN_ORIGIN}/api/library`, {})).status).toBe(200);
  await first.close();
  change(join(folder, "workspaces.db"));

  const warnings: string[] = [];
  const { send } = createServer(folder, (warning) => warnings.push(warning));
  expect((await send(`${OWN_ORIGIN}/api/library`, {})).status).toBe(200);
  expect(warnings).toEqual([expect.stringContaining("were damaged")]);
  // The second line of the warning has to be a path that exists: that of the damaged file kept
  // aside.
  expect(existsSync(warnings[0]?.split("\n")[1] ?? "")).toBe(true);
});

test("who has a newer version's saved workspaces is told what to do, and can go on", async () => {
  const folder = join(createTestFolder(), "server");
  const newer = new OwnServer(folder, () => {});
  await newer.send(`${OWN_ORIGIN}/api/library`, {});
  await newer.close();
  const database = new Database(join(folder, "workspaces.db"));
  // A migration that this program does not know marks the database as written by a newer version.
  database.exec("insert into kysely_migration values ('999-later', '2030-01-01')");
  // The connection closes in the background, so the test waits for its callback before a server
  // opens the same file.
  await new Promise((resolve) => database.close(resolve));

  const warnings: string[] = [];
  const { send } = createServer(folder, (warning) => warnings.push(warning));
  expect((await send(`${OWN_ORIGIN}/api/library`, {})).status).toBe(200);
  expect(warnings).toEqual([expect.stringContaining("Update SieveLab")]);
});
