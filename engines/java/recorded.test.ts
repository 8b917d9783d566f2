/*
 * Holds the engine to the answers recorded from Java, one test per construct, and then checks by
 * hand the result shapes and the behaviour with very long or deeply nested input.
 */
import { expect, test } from "vitest";
import recorded from "./fixtures/recorded.json";
import { javaMatches, javaSubstitute, javaSubstituteList } from "./java-regex.ts";
import { answerOf } from "./recorder/answer.ts";
import type { Case } from "./recorder/generate-cases.ts";
import type { Answer } from "./recorder/run-java.ts";

// What Java said, by construct; recorder/record.ts writes it.
const constructs = recorded as unknown as Record<string, (Case & Answer)[]>;

test.each(Object.entries(constructs))("does as Java does: %s", (_construct, cases) => {
  for (const { flags, pattern, text, replacement, ...answer } of cases) {
    const one = { flags, pattern, text, replacement };
    // The case itself stands on both sides, so that a failure also shows the pattern and text it
    // belongs to.
    expect({ ...one, ...answerOf(one) }).toEqual({ ...one, ...answer });
  }
});

test("gives results in the shapes that the workers read", () => {
  // Each match takes a start and an end for the whole match and for each group: a lies at 1 to 2
  // in both, b at 2 to 3 with -1 for the group that took no part.
  expect(javaMatches("(a)|b", "xab", 0, true)).toEqual([
    Int32Array.of(1, 2, 1, 2, 2, 3, -1, -1),
    2,
    2,
    null,
  ]);
  expect(javaMatches("(a)|b", "xab", 0, false)[0]).toEqual(Int32Array.of(1, 2, 1, 2));
  expect(javaMatches("(a", "xab", 0, true)).toEqual([
    new Int32Array(),
    0,
    0,
    ["Unclosed group", 2],
  ]);
  expect(javaSubstitute("a|b", "xabx", 0, "<$0>", true)).toEqual([["x<a><b>x", 2]]);
  expect(javaSubstituteList("a|b", "xabx", 0, "<$0>", true)).toEqual([["<a><b>", 2]]);
  expect(javaSubstituteList("a|b", "xabx", 0, "<$0>", false)).toEqual([["<a>", 1]]);
  const rejected = javaSubstitute("(a", "xabx", 0, "", true);
  expect([rejected[1]?.[1], rejected[1]?.[3]]).toEqual(["Unclosed group", 2]);
});

test("long texts and deep patterns need no call stack", () => {
  const text = "ab".repeat(200_000);
  // The group keeps its last round only, the final character.
  expect(javaMatches("(a|b)*", text, 0, false)[0]).toEqual(
    Int32Array.of(0, text.length, text.length - 1, text.length),
  );
  expect(javaMatches("(?:(\\w)(?!x))*?$", text, 0, false)[0].slice(0, 2)).toEqual(
    Int32Array.of(0, text.length),
  );
  const depth = 1500;
  // The whole match counts as a group, hence one more than the depth.
  expect(javaMatches(`${"(".repeat(depth)}a${")".repeat(depth)}`, "a", 0, false)[2]).toBe(
    depth + 1,
  );
  const tooDeep = "(".repeat(1e5) + ")".repeat(1e5);
  expect(() => javaMatches(tooDeep, "", 0, true)).toThrow(/^Maximum call stack size exceeded/);
});
