/*
 * Checks replacement from the call down to the module: the syntax of replacements, both flavours,
 * extraction, recovery after a failure and the use of memory. All tests share one engine, so each
 * also runs on what the earlier ones left in it.
 */
import { expect, test } from "vitest";
import type { SubstWorkerOptions } from "../engine.ts";
import { measureGrowth } from "../shared/measure-growth.ts";
import { substitute } from "../shared/test-runs.ts";
import { openEngine } from "./open-engine.ts";

const engine = await openEngine();

const run = (
  request: Parameters<typeof substitute>[1],
  options: Partial<SubstWorkerOptions> = {},
) => substitute(engine, request, { flavor: "posix_ere", ...options });

// Over "baac", `a*` matches the empty text before b, then "aa", then the empty text at the end,
// but not the one right behind "aa": three replacements. In the row with `\U`, the second match
// has no second group, so `$2` adds nothing.
test.each<[regex: string, flags: string, text: string, by: string, result: string, count: number]>([
  ["b(.)", "g", "abc bd", "<$1>", "a<c> <d>", 2],
  ["b(.)", "", "abc bd", "<\\1>", "a<c> bd", 1],
  ["^([a-z]+) *= *(.*)$", "gm", "a = b\nc =  d", '$1="$2"', 'a="b"\nc="d"', 2],
  ["x", "g", "abc", "-", "abc", 0],
  ["a*", "g", "baac", "x", "xbxcx", 3],
  ["(é)(.)?", "g", "é\u{1f600}é", "$2\\U$&\\E$1", "\u{1f600}É\u{1f600}éÉé", 2],
  ["b", "", "abc", "[$`|$'|$$|$+{n}]", "a[a|c|$|]c", 1],
  ["b", "", "abc", "\\x{110000}\\x{d800}", "a\ufffd\ufffdc", 1],
  ["a", "g", "a", "", "", 1],
])("/%s/%s over %j by %s", (regex, flags, text, by, result, replacements) => {
  expect(run([regex, flags, text, by])).toEqual({ result, replacements });
});

test("basic patterns replace too, and an extraction has the replacements alone", () => {
  // The matches are "bc" and "bd"; the "a" and the blank lie outside them and are missing from the
  // extraction.
  const request: Parameters<typeof run>[0] = ["b\\(.\\)", "g", "abc bd", "\\1;"];
  expect(run(request, { flavor: "posix_bre" })).toEqual({ result: "ac; d;", replacements: 2 });
  expect(run(request, { flavor: "posix_bre", extractionMode: true })).toEqual({
    result: "c;d;",
    replacements: 2,
  });
});

test("a run that gives up says why, and the next one works", () => {
  // No b follows, so the nested repetitions have a vast number of ways to fail.
  expect(() => run(["(a*)*b", "g", `${"a".repeat(50)}c`, ""])).toThrow("POSIX_ERROR_COMPLEXITY");
  expect(run(["a", "g", "aba", "-"])).toEqual({ result: "-b-", replacements: 2 });
});

test("runs leave nothing behind in the engine's memory", () => {
  const by = "0123456789".repeat(10_000);
  // The index makes each pattern and text new, so the caches have to replace their entries.
  const runOnce = (index: number) => run([`a|b${index}`, "g", `aaa${index}`, by]);
  // Reads the buffer anew, since growing the memory detaches the old one.
  const getSize = () => engine.module.memory.buffer.byteLength;
  expect(measureGrowth(runOnce, { getSize, runs: 25 })).toBe(0);
});
