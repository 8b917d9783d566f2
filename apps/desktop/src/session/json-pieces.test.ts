/*
 * Checks that the pieces of a draft with two texts of about two million units join to the same
 * JSON, without holding up timers.
 */
import { expect, test } from "vitest";
import { createContent } from "../test-support/drafts.ts";
import { toJsonPieces } from "./json-pieces.ts";

test("a draft's long texts are written whole, and others have their turn between the pieces", async () => {
  // Pieces end within characters that take two units.
  const long = `.${'😀\n"'.repeat(500_000)}`;
  const testString = { key: "t1", name: null, value: `${long}!`, disabled: false };
  const reference = JSON.stringify({ longText: "/testStrings/0/value" });
  const draft = createContent({ regex: reference, substString: long, testStrings: [testString] });

  let turns = 0;
  const others = setInterval(() => turns++, 0);
  const pieces: Buffer[] = [];
  for await (const piece of toJsonPieces(draft)) pieces.push(piece);
  clearInterval(others);
  expect(JSON.parse(Buffer.concat(pieces).toString())).toEqual(draft);
  // Waiting for promises alone would never let the interval fire; it needs the `setImmediate`
  // before each piece.
  expect(turns).toBeGreaterThan(1);
});
