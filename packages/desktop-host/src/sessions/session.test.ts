/*
 * Checks which cookies a jar accepts and sends, how a session passes them on, and how it answers
 * for local files. The cookie table needs only a jar; the session tests give the session a
 * function that opens an empty jar, and one of them a fake sender that records the cookie header.
 * Files lie in one temporary folder, removed after all tests.
 */
import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { afterAll, expect, test } from "vitest";
import { CookieJar } from "./cookie-jar.ts";
import { Session } from "./session.ts";

const openJar = async () => new CookieJar();
const folder = mkdtempSync(join(tmpdir(), "session-"));
afterAll(() => rmSync(folder, { recursive: true }));

test.each([
  // [set by, header, asked address, sent]
  ["https://a.test/x/y", "k=1", "https://a.test/x/z", "k=1"],
  ["https://a.test/x/y", "k=1", "https://a.test/xy", null],
  ["https://a.test/", "k=1", "https://b.a.test/", null],
  ["https://b.a.test/", "k=1; Domain=.a.test", "https://c.a.test/", "k=1"],
  ["https://b.a.test/", "k=1; Domain=c.test", "https://c.test/", null],
  ["https://b.test/", "k=1; Domain=test", "https://c.test/", null],
  ["https://a.test/", "k=1; Secure", "http://a.test/", null],
  ["http://127.0.0.1:8000/", "k=1; Secure", "http://127.0.0.1:9000/", "k=1"],
  ["http://a.test/", "k=1; Secure", "https://a.test/", null],
  ["https://a.test/", "k=1; Max-Age=0", "https://a.test/", null],
  ["https://a.test/", "k=1; Expires=Wed, 01 Jan 2020 00:00:00 GMT", "https://a.test/", null],
  ["https://a.test/", "=1", "https://a.test/", null],
])("%s sets %s, then %s gets %s", (setter, header, asked, sent) => {
  const jar = new CookieJar();
  jar.receive(setter, [header]);
  expect(jar.headerFor(asked)).toBe(sent);
});

test("a session sends its cookies, keeps new ones, and does neither without credentials", async () => {
  const sent: (string | null)[] = [];
  const session = new Session("agent", openJar, async (_url, options) => {
    expect(options.redirect).toBe("error");
    sent.push(new Headers(options.headers).get("cookie"));
    // The value counts the requests so far, so visit=1 in the third request shows that the answer
    // to the second, which offered visit=2, was not kept.
    return new Response("", { headers: { "set-cookie": `visit=${sent.length}` } });
  });
  await session.fetch("https://a.test/");
  await session.fetch("https://a.test/", { credentials: "omit" });
  await session.fetch("https://a.test/");
  expect(sent).toEqual([null, null, "visit=1"]);
  await session.removeCookie("https://a.test/", "visit");
  expect(await session.cookies()).toEqual([]);
});

test("files are read whole, by range and by their headers alone", async () => {
  const path = join(folder, "data.json");
  writeFileSync(path, "0123456789");
  // The real fetch is never reached here, since file addresses are read before the sender comes
  // into play.
  const session = new Session("agent", openJar, fetch);
  const read = async (method: string, range?: string) => {
    const headers: Record<string, string> = range ? { range } : {};
    const response = await session.fetch(pathToFileURL(path).href, { method, headers });
    return [response.status, response.headers.get("content-length"), await response.text()];
  };
  expect(await read("GET")).toEqual([200, "10", "0123456789"]);
  expect(await read("HEAD")).toEqual([200, "10", ""]);
  // Both ends of a range are included, so 2-4 is three bytes. A range of -3 means the last three,
  // from 10 - 3 = 7, and 5-99 is cut at the file's end, which leaves five.
  expect(await read("GET", "bytes=2-4")).toEqual([206, "3", "234"]);
  expect(await read("GET", "bytes=-3")).toEqual([206, "3", "789"]);
  expect(await read("GET", "bytes=5-99")).toEqual([206, "5", "56789"]);

  execFileSync("mkfifo", [join(folder, "pipe")]);
  // Nothing writes to this pipe, so an ordinary opening for reading would wait and the test would
  // hang.
  const pipe = session.fetch(pathToFileURL(join(folder, "pipe")).href);
  await expect(pipe).rejects.toThrow("not a regular file");
});
