/*
 * Sends requests through `serveLocalRequest` with a `MemoryHost` and a real folder of pages.
 * `createServer` gives a test its own setting; the test then replaces `host.answerFetch` to play
 * the backend, or changes a field of `server`, and compares what the page would get. Where time or
 * cancelling matters, the request has to be under way before the clock moves or the cancel comes.
 * The last table checks `normalizeUpstream` by itself.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { MemoryHost } from "@sievelab/desktop-host";
import { expect, test, vi } from "vitest";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { openFileImport } from "./file-import.ts";
import { serveLocalRequest } from "./serve-local-request.ts";
import { cancelUpstreamRequests, normalizeUpstream } from "./upstream.ts";

const upstream = "http://127.0.0.1:47474";

function createServer() {
  const folder = createTestFolder();
  const pagesFolder = join(folder, "web");
  mkdirSync(join(pagesFolder, "static"), { recursive: true });
  writeFileSync(join(pagesFolder, "index.html"), "<page>");
  writeFileSync(join(pagesFolder, "static/main.js"), "script");
  writeFileSync(join(pagesFolder, "static/lib.wasm"), "");
  // Lies beside the folder of the pages, so that a path leading out of it would find a real file.
  writeFileSync(join(folder, "secret"), "secret");
  const host = new MemoryHost();
  // `serveLocalRequest` reads these fields anew for each request, so a test can change them
  // between two calls of `ask`.
  const server = {
    session: host.sessions.default,
    pagesFolder,
    upstream: upstream as string | null,
    getImportFileUrl: (_: string): string | null => null,
  };
  const ask = (address: string, options?: RequestInit) =>
    serveLocalRequest(new Request(new URL(address, "svlb://editor/"), options), server);
  return { host, server, ask, folder };
}

/**
 * An `accept` header that starts with `text/html` is what marks a request as the loading of a
 * page.
 */
const navigation = { headers: { accept: "text/html,application/xhtml+xml" } };

// For a navigation even the paths of the API and of imports give the page, as the header is looked
// at first. `/static/%2e%2e%2findex.html` decodes to `/static/../index.html` and stays inside
// `web`, but one more step up leads out and gives 404. Backslashes and null characters are refused
// wherever they stand. `web-other` begins like the folder `web`, so only the separator after the
// root tells them apart.
test.each<[string, RequestInit | undefined, number, string]>([
  ["/", navigation, 200, "<page>"],
  ["/r/abc123/2", navigation, 200, "<page>"],
  ["/api/anything", navigation, 200, "<page>"],
  ["/file-import/some-tab", navigation, 200, "<page>"],
  ["/settings", undefined, 200, "<page>"],
  ["/static/main.js?x", undefined, 200, "script"],
  ["/static/%2e%2e%2findex.html", undefined, 200, "<page>"],
  ["/static/%2e%2e%2f%2e%2e%2fsecret", undefined, 404, "Not found"],
  ["/static/..%2f..%2fsecret", undefined, 404, "Not found"],
  ["/static/..%5c..%5csecret", undefined, 404, "Not found"],
  ["/static/main.js%00", undefined, 404, "Not found"],
  ["/static/%2e%2e%2f%2e%2e%2fweb-other", undefined, 404, "Not found"],
  ["/static/", undefined, 404, "Bundled asset not found. Build the desktop editor first."],
  ["/static/none.js", undefined, 404, "Bundled asset not found. Build the desktop editor first."],
  ["/static/main.js", { method: "POST" }, 405, "Method not allowed"],
  ["/file-import/some-tab", undefined, 404, ""],
  ["svlb://other/index.html", undefined, 404, "Not found"],
  ["svlb://editor:80/index.html", undefined, 404, "Not found"],
])("%s gives a page file or nothing", async (address, options, status, body) => {
  const answer = await createServer().ask(address, options);
  expect([answer.status, await answer.text()]).toEqual([status, body]);
});

test("page files carry their type and the editor's security headers", async () => {
  const { ask } = createServer();
  const { headers } = await ask("/static/lib.wasm");
  expect(Object.fromEntries(headers)).toMatchObject({
    "content-type": "application/wasm",
    "document-isolation-policy": "isolate-and-require-corp",
    "cross-origin-embedder-policy": "require-corp",
    "content-security-policy": expect.stringMatching(/^default-src 'self'; .*form-action 'self'$/),
  });
  expect((await ask("/static/main.js")).headers.get("content-type")).toMatch("text/javascript");
});

test("the backend gets the request without the page's headers, and keeps its cookies", async () => {
  const { host, ask } = createServer();
  let received: { url: string; options: RequestInit } | null = null;
  // The answer carries one header to be dropped, one to be replaced and one to be kept, and its
  // status is not 200, so that a lost status would show.
  host.answerFetch = async (url, options) => {
    received = { url, options };
    const headers = { "set-cookie": "session=1", "content-security-policy": "x", "x-kept": "1" };
    return new Response("saved", { status: 201, headers });
  };
  const answer = await ask("/api/workspace?a=1", {
    method: "POST",
    body: "{}",
    headers: { "content-type": "text/json", "x-page": "1" },
  });
  const { url, options } = received!;
  expect(url).toBe(`${upstream}/api/workspace?a=1`);
  expect(new Headers(options.headers).get("content-type")).toBe("text/json");
  // The page's `content-type` goes on to the backend, but a header of its own making does not.
  expect(new Headers(options.headers).get("x-page")).toBeNull();
  expect(new TextDecoder().decode(options.body as Uint8Array)).toBe("{}");
  expect([answer.status, await answer.text()]).toEqual([201, "saved"]);
  expect(answer.headers.get("set-cookie")).toBeNull();
  // The backend's policy "x" is replaced, not added to.
  expect(answer.headers.get("content-security-policy")).toBe("frame-ancestors 'none'");
  expect(answer.headers.get("x-kept")).toBe("1");
});

test("without a backend requests answer 503, and the log says it once", async () => {
  const { server, ask } = createServer();
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  for (let count = 0; count < 3; count++) expect((await ask("/api/redos")).status).toBe(503);
  // Counted before `upstream` becomes null, so it covers just the three requests to a backend that
  // does not answer.
  expect(warn).toHaveBeenCalledTimes(1);
  server.upstream = null;
  // `/connect/providers` is the one path outside `/api/` that goes to the backend, so it too
  // answers 503 when there is none.
  expect((await ask("/connect/providers")).status).toBe(503);
});

test("a slow line is no outage, but a silent server is", async () => {
  // Only these two are faked, so that the promises and streams in between run as usual.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const { host, server, ask } = createServer();
  server.upstream = "https://example.org";
  vi.spyOn(console, "warn").mockReturnValue();
  const sleep = (seconds: number) =>
    new Promise<void>((resolve) => setTimeout(resolve, seconds * 1000));
  /** Sends a body of so many bytes; each part of the answer comes after its own pause, in seconds. */
  async function send(length: number, pauses: number[]): Promise<[number, string]> {
    host.answerFetch = async (_, { signal }) => {
      // Rejects when the request's signal is aborted, as a real connection would. Every pause
      // below races against it.
      const silence = new Promise<never>((_resolve, reject) => {
        signal?.addEventListener("abort", () => reject(signal.reason));
      });
      // The abort can come while no race is waiting; without this handler the rejection would then
      // count as unhandled.
      silence.catch(() => {});
      // The first pause passes before the headers, each further one before a single byte of the
      // body.
      const [first = 0, ...others] = pauses;
      await Promise.race([sleep(first), silence]);
      // One iterator serves all calls of `pull`, so each call takes the next pause and the stream
      // closes when none is left.
      const parts = others.values();
      return new Response(
        new ReadableStream<Uint8Array>({
          async pull(controller) {
            const { value, done } = parts.next();
            if (done) return controller.close();
            await Promise.race([sleep(value), silence]);
            controller.enqueue(new TextEncoder().encode("."));
          },
        }),
      );
    };
    const answer = ask("/api/workspace", { method: "POST", body: "x".repeat(length) });
    // Attached before the clock moves, because the body must be read while the time passes. A body
    // that breaks off gives the name of its error in place of its text.
    const result = answer.then(async ({ status, body }): Promise<[number, string]> => {
      const text = await new Response(body).text().catch(({ name }) => name);
      return [status, text];
    });
    // Longer than the longest pause below, 100 seconds, so every case is decided by then.
    await vi.advanceTimersByTimeAsync(200_000);
    return result;
  }
  // 42 seconds in all, yet the answer arrives whole, because no single silence is longer than 14.
  // The first pause belongs to the headers, so two dots remain.
  expect(await send(10, [14, 14, 14])).toEqual([200, ".."]);
  // Nothing has reached the page yet, so the silence can still become a 503. With the case above,
  // this puts the limit for a small body between 14 and 16 seconds.
  expect(await send(10, [16])).toEqual([503, "The server cannot be reached."]);
  // The status 200 is already out when the third pause grows too long, so only the body can fail.
  expect(await send(10, [1, 1, 16])).toEqual([200, "TimeoutError"]);
  // A large body gets more time: 100 seconds before the headers are no outage here. No pauses
  // follow, so the body is empty.
  expect(await send(1_000_000, [100])).toEqual([200, ""]);
  vi.useRealTimers();
});

test("a change of account cancels what is still asked of the backend", async () => {
  const { host, ask } = createServer();
  vi.spyOn(console, "warn").mockReturnValue();
  let isAborted = false;
  // Never answers by itself; only the abort settles it.
  host.answerFetch = (_, { signal }) =>
    new Promise((_resolve, reject) => {
      signal?.addEventListener("abort", () => {
        isAborted = true;
        reject(signal.reason);
      });
    });
  const answer = ask("/api/session");
  // Lets the request get under way, so that there is something to cancel.
  await host.settle();
  cancelUpstreamRequests();
  await expect(answer).rejects.toThrow("aborted");
  // The page's request could fail alone; this shows that the one to the backend was aborted as
  // well.
  expect(isAborted).toBe(true);
});

test("the backend's source files arrive as mere text", async () => {
  const { host, ask } = createServer();
  // Sends back the address it was asked for, so the body shows what reached the backend: the path
  // without its query.
  host.answerFetch = async (url) =>
    new Response(url, { headers: { "content-type": "text/html", "set-cookie": "a=1" } });
  const answer = await ask("/static/assets/sources/a.html?x");
  expect(await answer.text()).toBe(`${upstream}/static/assets/sources/a.html`);
  // `toEqual` allows no further headers, so the cookie must be gone and `text/html` must have
  // become plain text.
  expect(Object.fromEntries(answer.headers)).toEqual({
    "content-type": "text/plain; charset=utf-8",
    "x-content-type-options": "nosniff",
    "content-security-policy": expect.stringContaining("default-src 'self'"),
  });
});

test("a tab reads the file it was opened with, whole or in part", async () => {
  const { server, ask, folder } = createServer();
  const opened = await openFileImport(server.session, join(folder, "secret"), "tab");
  expect(opened.metadata).toMatchObject({ name: "secret", size: 6, url: "/file-import/tab" });
  // Only the id "tab" has a file, so any other id gives 404 below.
  server.getImportFileUrl = (tabId) => (tabId === "tab" ? opened.fileUrl : null);
  const part = await ask("/file-import/tab", { headers: { range: "bytes=0-2" } });
  // Both ends of a range count, so 0 to 2 are the three bytes "sec". The status is 200, not 206.
  expect([part.status, await part.text()]).toEqual([200, "sec"]);
  expect(part.headers.get("content-disposition")).toBe("attachment");
  // Imports answer GET alone, and a HEAD gets the same 404 as an unknown tab.
  expect((await ask("/file-import/tab", { method: "HEAD" })).status).toBe(404);
  expect((await ask("/file-import/another")).status).toBe(404);
});

test.each([
  ["http://127.0.0.1:8080", "http://127.0.0.1:8080"],
  ["https://Sieve.example:443/", "https://sieve.example"],
  ["http://sieve.example", "Use HTTPS"],
  ["ftp://localhost", "Use HTTPS"],
  ["https://sieve.example/path", "without credentials"],
  ["https://sieve.example/?x", "without credentials"],
  ["https://user@sieve.example", "without credentials"],
  ["sieve.example", "Invalid URL"],
])("the server address %s", (address, result) => {
  // A result that starts with `http` is the address to get back; any other is part of the expected
  // error message.
  if (result.startsWith("http")) expect(normalizeUpstream(address)).toBe(result);
  else expect(() => normalizeUpstream(address)).toThrow(result);
});
