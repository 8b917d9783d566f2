/*
 * Checks that a Python pattern in single quotes gets the slash as its JavaScript delimiter, and
 * that a slash inside it is then escaped.
 */
import { expect, test } from "vitest";
import { loadRegexConverter } from "./load-regex-converter.ts";

test("a raw string of Python becomes no string of JavaScript", async () => {
  const { convertRegex } = await loadRegexConverter();
  const source = {
    regex: "a/b",
    flags: "g",
    sourceFlavor: "python",
    sourceDelimiter: "'",
  } as const;
  expect(convertRegex(source, "javascript").pattern.target).toMatchObject({
    regex: "a\\/b",
    delimiter: "/",
  });
});
