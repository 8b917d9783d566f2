/*
 * Plays several starts of the program within one process, each calling `becomeSingleInstance` on a
 * temporary folder with real sockets. The cases cover handing over, waiting for a start that ends,
 * clearing up after a killed one, and giving up. `startIn` releases the instances it obtains when
 * their test ends.
 */
import { once } from "node:events";
import { linkSync, mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { createServer } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, onTestFinished, test } from "vitest";
import { becomeSingleInstance, type Start } from "./single-instance.ts";

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "instance-"));
});
afterEach(() => rmSync(folder, { recursive: true }));

const start = (name: string): Start => ({
  arguments: ["node", "main.ts", name],
  workingFolder: "/",
});

/** Starts in the test's folder, and ends with the test when it is the first. */
async function startIn(
  path: string,
  name: string,
  onSecondStart: (start: Start) => boolean = () => true,
) {
  const instance = await becomeSingleInstance(path, start(name), onSecondStart);
  if (typeof instance === "string") return instance;
  onTestFinished(() => instance.release());
  return instance;
}

// The long path has 40 × 5 = 200 characters, beyond the hundred or so bytes that a socket's path
// may have.
test.each([
  ["a folder", ""],
  ["a folder whose path is longer than a socket's may be", "long/".repeat(40)],
])("in %s, a second start hands over, and becomes the first after that", async (_, path) => {
  const heard: Start[] = [];
  const place = join(folder, path);
  // `push` returns the new length, so this notes the start and answers true, which means taken.
  const first = await startIn(place, "a", (other) => heard.push(other) > 0);
  expect(await startIn(place, "é.svlb")).toBe("handed-over");
  expect(heard).toEqual([start("é.svlb")]);
  if (typeof first !== "string") first.release();
  expect(await startIn(place, "c")).toBeTypeOf("object");
});

test("a start waits for one that is about to end", async () => {
  let asked = 0;
  const first = await startIn(folder, "a", () => {
    // The first request is only told to wait; the second also triggers the release, put off until
    // this callback has given its answer. The next attempt then gets the socket without asking, so
    // `asked` stays at 2.
    if (++asked === 2 && typeof first !== "string") setImmediate(() => first.release());
    return false;
  });
  expect(await startIn(folder, "b")).toBeTypeOf("object");
  expect(asked).toBe(2);
});

test("of many starts after a killed one, exactly one goes on", async () => {
  // A listening socket whose file outlives it, as after a kill.
  const server = createServer().listen(join(folder, "old.sock"));
  await once(server, "listening");
  // Closing the server removes only `old.sock`. The second link stays as a socket file on which
  // nobody listens, so connecting to it fails.
  linkSync(join(folder, "old.sock"), join(folder, "instance.sock"));
  server.close();

  let handedOver = 0;
  const starts = Array.from({ length: 8 }, (_, index) =>
    startIn(folder, String(index), () => ++handedOver > 0),
  );
  const results = await Promise.all(starts);
  const count = results.filter((result) => result === "handed-over").length;
  // One of the eight becomes the first and hears the other seven. Checks whether anybody listens
  // send no text and so are not counted.
  expect([count, handedOver]).toEqual([7, 7]);
});

test("a start waits neither for one that hangs nor for a folder that cannot be used", async () => {
  // It accepts connections but never answers, so the start gives up after `ANSWER_LIMIT`.
  const hanging = createServer().listen(join(folder, "instance.sock"));
  onTestFinished(() => void hanging.close());
  expect(await startIn(folder, "b")).toBe("unanswered");

  // A folder that is not empty takes the socket's place: listening finds the path taken,
  // connecting finds nobody, and the removal, which is not recursive, throws.
  mkdirSync(join(folder, "other/instance.sock/kept"), { recursive: true });
  await expect(startIn(join(folder, "other"), "b")).rejects.toThrow("EISDIR");
});
