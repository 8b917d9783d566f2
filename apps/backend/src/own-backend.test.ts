/*
 * Tests the backend that keeps its data in one folder, mostly by calling its `fetch` directly
 * through the same callers as the other server tests. A second backend on the same folder stands
 * for the next start. The deletion test reads the raw files, since an answer of the backend could
 * not show what remains on the disk.
 */
import { once } from "node:events";
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { openOwnBackend } from "./own-backend.ts";
import type { Backend } from "./requests.ts";
import { Caller, content, TestServer } from "./test-support/test-server.ts";

const secret = "the name of my first cat";

/**
 * Vitest runs these clean-ups in reverse order, so the folder, registered first, goes after the
 * backends in it have closed.
 */
function createFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "own-backend-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return folder;
}

/**
 * Puts the backend's `fetch` behind the `request` method that `Caller` needs; nothing listens on a
 * port here.
 */
async function openServer(folder = createFolder()) {
  const { fetch, answerBrowser, close } = await openOwnBackend(folder, "sievelab");
  onTestFinished(close);
  const server = new TestServer();
  const request = (path: string, options: RequestInit) =>
    fetch(new Request(new URL(path, "http://127.0.0.1"), options));
  server.backend = { request } as Backend;
  server.nobody = new Caller(server.backend);
  return { folder, server, answerBrowser };
}

test("what was saved before signing in is in the list afterwards", async () => {
  const { server } = await openServer();
  const { permalinkFragment } = await server.nobody.save();
  await server.nobody.save({ permalinkFragment });
  const owner = await server.signIn("owner");
  const { data } = await owner.read("GET", "/api/user/history/mine/1");
  // Two saves of one workspace make one entry, which shows version 2.
  expect(data).toMatchObject([{ permalinkFragment, version: 2, isOwner: true }]);
  expect((await owner.read("GET", "/api/user/history/library/1")).data).toEqual([]);
});

test("an account that was signed in already takes in at the next start what was saved without it", async () => {
  const { folder, server } = await openServer();
  const { cookie } = await server.signIn("owner");
  const { permalinkFragment } = await server.nobody.save();
  // The cookie from the first backend must still count here, so the session has to come from the
  // folder.
  const { server: next } = await openServer(folder);
  const { data } = await new Caller(next.backend, cookie).read("GET", "/api/user/history/mine/1");
  expect(data).toMatchObject([{ permalinkFragment, isOwner: true }]);
});

test("what was deleted can be read nowhere on the disk", async () => {
  const { folder, server, answerBrowser } = await openServer();
  // Searches the bytes of each file, whatever its format.
  const findSecret = () =>
    readdirSync(folder).filter((file) => readFileSync(join(folder, file)).includes(secret));
  const owner = await server.signIn("owner");
  const save = (length: number) =>
    owner.save({
      ...content,
      testStrings: [{ name: secret, value: secret.repeat(length), disabled: false }],
    });

  const { permalinkDeleteCode } = await save(1000);
  // Shows that the search does find a saved text; otherwise the empty result after deleting would
  // prove nothing.
  expect(findSecret()).not.toEqual([]);
  await owner.ask("DELETE", "/api/workspace/", { deleteCode: permalinkDeleteCode });
  expect(findSecret()).toEqual([]);
  // By its link, which opens in a browser.
  const browser = createServer(answerBrowser).listen(0, "127.0.0.1");
  onTestFinished(() => void browser.close());
  await once(browser, "listening");
  const { port } = browser.address() as AddressInfo;
  const { permalinkDeleteCode: code } = await save(1000);
  expect(findSecret()).not.toEqual([]);
  await fetch(`http://127.0.0.1:${port}/delete/${code}`, { method: "POST" });
  expect(findSecret()).toEqual([]);
  await save(1);
  await owner.ask("DELETE", "/api/user");
  expect(findSecret()).toEqual([]);
});
