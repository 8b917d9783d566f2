/*
 * Checks the second attempt of `writeAgain` by deleting the temporary file in the middle of the
 * first.
 */
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { writeAgain } from "./write-again.ts";

test("a file is written although another program takes its temporary one away", async () => {
  const folder = mkdtempSync(join(tmpdir(), "write-again-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const path = join(folder, "index.json");
  const pieces = [Buffer.from("{"), Buffer.from("}")];
  let attempts = 0;
  // Each pass over the pieces counts as an attempt. The first deletes the file after the last
  // piece; indexes are used because iterating `pieces` here would call this generator again.
  pieces[Symbol.iterator] = function* () {
    yield* [...Array(pieces.length).keys()].map((index) => pieces[index]!);
    if (attempts++ === 0) rmSync(`${path}.tmp`);
  } as (typeof pieces)[typeof Symbol.iterator];
  await writeAgain(path, pieces);
  expect(attempts).toBe(2);
  expect(readFileSync(path, "utf8")).toBe("{}");
});
