/*
 * Checks that the first break decides the detected kind, and that conversion records just the
 * breaks it replaces.
 */
import { expect, test } from "vitest";
import { convertLineEndings, detectLineEnding, type TextChange } from "./line-endings.ts";

test.each([
  ["a\r\nb\nc", "CRLF"],
  ["a\rb\r\nc", "CR"],
  ["a\nb\r\nc", "LF"],
  ["no break", null],
])("the first break of %j is %s", (text, expected) => {
  expect(detectLineEnding(text)).toBe(expected);
});

test("only breaks of another kind are changed, and told of", () => {
  const text = "a\r\nb\rc\nd";
  const changes: TextChange[] = [];
  expect(convertLineEndings(text, "LF", changes, 10)).toBe("a\nb\nc\nd");
  // Positions are those of the old text plus the offset: "\r\n" at 1 becomes 11 to 13.
  expect(changes).toEqual([
    { from: 11, to: 13, insert: "\n" },
    { from: 14, to: 15, insert: "\n" },
  ]);
  // Conversion appends to the array, so it is emptied before it is used again.
  changes.length = 0;
  expect(convertLineEndings(text, "CRLF", changes)).toBe("a\r\nb\r\nc\r\nd");
  expect(changes.map(({ from }) => from)).toEqual([4, 6]);
});
