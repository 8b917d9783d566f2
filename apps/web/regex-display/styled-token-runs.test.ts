/*
 * Checks where parsed patterns are cut into runs and which classes the runs get. A helper parses
 * the pattern and flattens each run to its text and classes, so that a case is a plain list of
 * strings.
 */
import { type ParserOptions, parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { toStyledTokenRuns } from "./styled-token-runs.ts";

/** Each run with its classes, without the one that all of them have. */
function readRuns(regex: string, options: ParserOptions = { flavor: "pcre2", flags: "" }) {
  return toStyledTokenRuns(parseRegex(regex, options).tokens).map(({ string, style }) =>
    style ? `${string} ${style.replace("token ", "")}` : string,
  );
}

test.each([
  ["(a)+?b+?", ["( group-0", "a", ")+? group-0", "b", "+? quantifier"]],
  ["[ab]+", ["[ charClass", "ab inCharClass", "] charClass inCharClass", "+ quantifier"]],
  ["[\\d]", ["[ charClass", "\\d meta inCharClass", "] charClass inCharClass"]],
  ["a|(b|c)", ["a", "| meta", "( group-0", "b", "| group-0", "c", ") group-0"]],
  ["a)b", ["a", ") error", "b"]],
  ["\\Qa\\E\\.(?#b)", ["\\Qa\\E quote", "\\. escaped_string", "(?#b) comment"]],
  ["(*FAIL)(?i)", ["(*FAIL) verb", "(?i) inline_modifiers"]],
  ["(?R)?\\g{0}", ["(?R) subpattern_reference", "? quantifier", "\\g{0} error"]],
])("%s", (regex, runs) => {
  expect(readRuns(regex)).toEqual(runs);
});

test("groups within the fifth have its colour", () => {
  // Depths 4 and 5 both get `group-4`, so the last two of the six brackets join into one run,
  // "((".
  const openers = readRuns("((((((a))))))").slice(0, 5);
  expect(openers).toEqual(["( group-0", "( group-1", "( group-2", "( group-3", "(( group-4"]);
});

test("half a character is not drawn with what stands before it", () => {
  // Neither half has a style, yet each begins a run of its own; the "b" then joins the second half
  // as usual.
  expect(readRuns("a😀b", { flavor: "javascript", flags: "" })).toEqual(["a", "\ud83d", "\ude00b"]);
});
