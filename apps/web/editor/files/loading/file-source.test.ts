/*
 * Checks that a file fetched in ranges comes back byte for byte. A stubbed `fetch` answers from an
 * array that may be shorter than the announced size. The stub has to be set before a read and is
 * removed after each test.
 */
import { setTimeout } from "node:timers/promises";
import { afterEach, expect, test, vi } from "vitest";
import { createUrlFileSource } from "./file-source.ts";

const file = { name: "a.log", type: "", size: 3_000_000, url: "/file-import/1" };
const content = Uint8Array.from({ length: file.size }, (_, index) => (index * 7919) >> 8);

/** Answers as the shell does, in no order; a range behind the end stands for the whole file. */
function serve(present: Uint8Array<ArrayBuffer>, status = 200) {
  const fetch = vi.fn(async (_url: string, { headers }: { headers: { range: string } }) => {
    const [start = 0, last = 0] = headers.range.match(/\d+/g)!.map(Number);
    // The part from 524288 waits about 6.3 ms and the one from 786432 about 2.4, so the later one
    // arrives first.
    await setTimeout((start / 1000) % 7);
    const body = start < present.length ? present.slice(start, last + 1) : present;
    return new Response(body, { status });
  });
  vi.stubGlobal("fetch", fetch);
  return fetch;
}

afterEach(() => vi.unstubAllGlobals());

const { signal } = new AbortController();

// With 1,000,000 bytes left, the fourth part has 213,568 and is the first short one; the answers
// after it, each the whole file, must be dropped.
test.each([
  ["all of it", content, undefined, file.size],
  ["its start", content, 512, 512],
  ["what is left of it", content.slice(0, 1_000_000), undefined, 1_000_000],
  ["nothing, once it is empty", new Uint8Array(), undefined, 0],
])("a file that the shell opened is read whole: %s", async (_, present, maxBytes, length) => {
  serve(present);
  const blob = await createUrlFileSource(file).read(signal, maxBytes);
  expect(Buffer.compare(await blob.bytes(), content.subarray(0, length))).toBe(0);
});

test("a file that the shell cannot read is not asked for again", async () => {
  const fetch = serve(content, 404);
  await expect(createUrlFileSource(file).read(signal)).rejects.toThrow("status 404");
  const { length } = fetch.mock.calls;
  // The stub delays no answer by 7 ms or more, so the requests still under way are answered within
  // this wait.
  await setTimeout(20);
  expect(fetch.mock.calls.length).toBe(length);
});
