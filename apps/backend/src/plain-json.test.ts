/*
 * Checks that signs inside strings do not count as structure, and that deep nesting or too many
 * parts are refused.
 */
import { expect, test } from "vitest";
import { isPlainJson } from "./plain-json.ts";

/**
 * Each record has three commas outside its strings, so 30,000 of them make 119,999 parts, below
 * the limit of 200,000.
 */
const unitTest = {
  description: "a[0]",
  criteria: "DOES_MATCH",
  testString: 'say "[{,\\',
  target: "all",
};

test.each([
  ["a text full of signs", JSON.stringify({ text: '\\"[{,'.repeat(300_000) }), true],
  ["thousands of unit tests", JSON.stringify(Array(30_000).fill(unitTest)), true],
  ["an open text", `{"a":"${"[".repeat(1000)}`, true],
  ["nested lists", "[".repeat(1000), false],
  ["nested records", '{"a":'.repeat(1000), false],
  ["a string that ends behind two backslashes", `{"a":"\\\\",${'"b":['.repeat(100)}`, false],
  ["a million parts", `[${"[],".repeat(1_000_000)}0]`, false],
])("%s: cheap to parse or not", (_, text, isPlain) => {
  expect(isPlainJson(text)).toBe(isPlain);
});
