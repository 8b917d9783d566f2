import { statSync, writeFileSync } from "node:fs";
import { rm } from "node:fs/promises";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { OWN_ORIGIN, OwnServer } from "./own-server.ts";

function createServer(folder: string): OwnServer {
  const server = new OwnServer(folder);
  onTestFinished(() => server.close());
  return server;
}

test("requests for the own origin are answered here, from a folder that nobody else reads", async () => {
  const folder = join(createTestFolder(), "server");
  const { send } = createServer(folder);
  const answer = await send(`${OWN_ORIGIN}/api/session`, {});
  expect(await answer.json()).toMatchObject({ user: { signedIn: false } });
  expect(statSync(folder).mode & 0o777).toBe(0o700);
  await expect(send("http://127.0.0.1:9/api/session", {})).rejects.toThrow("fetch failed");
});

test("a cancelled request fails at once", async () => {
  const { send } = createServer(createTestFolder());
  const signal = AbortSignal.abort();
  const answer = send(`${OWN_ORIGIN}/api/session`, { signal });
  await expect(answer).rejects.toMatchObject({ name: "AbortError" });
});

test("a server that could not open is tried again", async () => {
  const folder = join(createTestFolder(), "server");
  writeFileSync(folder, "in the way");
  const { send } = createServer(folder);
  await expect(send(`${OWN_ORIGIN}/api/session`, {})).rejects.toThrow();
  await rm(folder);
  expect((await send(`${OWN_ORIGIN}/api/session`, {})).status).toBe(200);
});
