/*
 * Checks the thrown message for a plain string, which appears as JSON, and for a token, of which
 * only `type` and `kind` are left.
 */
import { parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { unexpectedExplanationValue } from "./unexpected-value.ts";

test("the error names the value, also a token, which knows its parent and so has no JSON form", () => {
  const token = parseRegex("(a)", { flavor: "pcre2", flags: "" }).tokens[1];
  expect(() => unexpectedExplanationValue("x")).toThrow('Unexpected explanation value: "x"');
  expect(() => unexpectedExplanationValue(token)).toThrow('{"type":"group","kind":"capturing"}');
});
