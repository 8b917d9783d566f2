/*
 * Checks which lines of a changelog begin a release and which stay text.
 */
import { expect, test } from "vitest";
import { parseChangelog } from "./parse-changelog.ts";

test("a changelog falls into its releases", () => {
  const text = `# Changelog

# Unreleased

1. New
## Version 2.0.0 - soon
### 1.9.0
# 1.2
# 1.0.0 - January 1, 2027 - the first\r
`;
  // `### 1.9.0` has three hashes and `# 1.2` two numbers, so both stay in 2.0.0.
  expect(parseChangelog(text)).toEqual([
    { version: "Unreleased", date: undefined, markdown: "1. New" },
    { version: "2.0.0", date: "soon", markdown: "### 1.9.0\n# 1.2" },
    { version: "1.0.0", date: "January 1, 2027 - the first", markdown: "" },
  ]);
  expect(parseChangelog("")).toEqual([]);
});
