/*
 * Compares the text of each part with the expected list. Blanks that belong to no part are missing
 * from it, and thirty equal letters are cut at the limit of 24, which leaves 6 for a second part.
 */
import { parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { findUnbrokenParts } from "./unbroken-parts.ts";

test.each([
  [
    String.raw`^(?<ip>\S+) \S+ \[(?<time>[^\]]+)\]`,
    ["^", "(?<ip>\\S+)", "\\S+", "\\[", "(?<time>[^\\]]+)", "\\]"],
  ],
  ["hello-world+", ["hello", "-", "world+"]],
  [`(?:${"a".repeat(20)}|b{2,3}?)?c`, [`(?:${"a".repeat(20)}|`, "b{2,3}?)?", "c"]],
  ["x".repeat(30), ["x".repeat(24), "x".repeat(6)]],
])("%s goes on in the next row only between its parts", (regex, parts) => {
  const options = { flavor: "pcre2", flags: "", delimiter: "/" } as const;
  const found = findUnbrokenParts(parseRegex(regex, options).tokens);
  expect(found.map(({ start, end }) => regex.slice(start, end))).toEqual(parts);
});
