import { expect, test } from "vitest";
import { loadRegexConverter } from "./load-regex-converter.ts";

test("a raw string of Python becomes no string of JavaScript", async () => {
  const convert = await loadRegexConverter();
  const source = {
    regex: "a/b",
    flags: "g",
    sourceFlavor: "python",
    sourceDelimiter: "'",
  } as const;
  expect(convert(source, "javascript").pattern.target).toMatchObject({
    regex: "a\\/b",
    delimiter: "/",
  });
});
