/*
 * Checks the engine's substitution by its result text, its count of replacements and the values it
 * fails with. One engine, opened once, serves the whole file. The last test therefore repeats
 * successful and failing runs and measures whether the engine's memory grows.
 */
import { expect, test } from "vitest";
import { measureGrowth } from "../shared/measure-growth.ts";
import { substitute } from "../shared/test-runs.ts";
import { openEngine } from "./open-engine.ts";

const engine = await openEngine();

const run = (request: Parameters<typeof substitute>[1], extractionMode = false) =>
  substitute(engine, request, { extractionMode });

// In the `$+` row, "ab" gives group 2, the lone "a" group 1, "cx" group 3, and "y" sets no group,
// hence the empty brackets.
test.each<[regex: string, flags: string, text: string, by: string, result: string, count: number]>([
  ["b(.)", "g", "abc bd", "<$1>", "a<c> <d>", 2],
  ["b(.)", "", "abc bd", "<$1>", "a<c> bd", 1],
  ["b", "g", "aaa", "x", "aaa", 0],
  ["(a)|b", "g", "ab", "[$1]", "[a][]", 2],
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the library's own syntax
  ["(?<n>\\w+)", "g", "ab cd", "\\u${n:-}${n:+!:?}", "Ab! Cd!", 2],
  ["(a)(b)?|(c)?.", "g", "abacxy", "[$+]", "[b][a][c][]", 4],
  ["", "gu", "\u{1f600}\0", "-", "-\u{1f600}-\0-", 3],
  ["x", "g", "\ud800x", "\ud800", "\ud800\ud800", 1],
  ["b(.)", "gQ", "abc bd", "$1", "cd", 2],
])("/%s/%s over %j by %s", (regex, flags, text, by, result, replacements) => {
  expect(run([regex, flags, text, by])).toEqual({ result, replacements });
});

test("an extraction has the replacements alone", () => {
  expect(run(["b(.)", "g", "abc bd", "$1;"], true)).toEqual({ result: "c;d;", replacements: 2 });
  expect(run(["x", "g", "abc", "$1"], true)).toEqual({ result: "", replacements: 0 });
});

test("a result much longer than the text comes back whole", () => {
  // Three replacements of 100,000 units exceed the first pass's 65,536, so this takes the second
  // pass, with the length that the first reported.
  const by = "0123456789".repeat(10_000);
  const { result, replacements } = run(["a", "g", "abaca", by]);
  expect(replacements).toBe(3);
  expect(result === `${by}b${by}c${by}`).toBe(true);
});

test.each([
  ["a", "g", "a", "$9", -49],
  ["a", "g", "a", "${1", -58],
  ["a", "g", "a", "$", -35],
  ["a", "g", "a", "$+", -49],
  ["(", "g", "a", "", "missing closing parenthesis - offset: 1"],
  ["a", "gk", "a", "", "Unknown option 'k' supplied."],
])("/%s/%s over %s by %s fails with %s", (regex, flags, text, by, value) => {
  // `$+` fails like `$9` here: without groups it still asks for group 1.
  expect(() => run([regex, flags, text, by])).toThrow(expect.objectContaining({ value }));
});

test("runs leave nothing behind in the engine's memory", () => {
  const by = "0123456789".repeat(10_000);
  const runOnce = (index: number) => {
    run([`a|b${index}`, "g", `aaa${index}`, by]);
    // The trailing `$` is invalid, so this run must free its buffers while throwing.
    expect(() => run(["a", "g", "a", `${by}${index}$`])).toThrow();
  };
  const getSize = () => engine.module.memory.buffer.byteLength;
  expect(measureGrowth(runOnce, { getSize, runs: 40 })).toBe(0);
});
