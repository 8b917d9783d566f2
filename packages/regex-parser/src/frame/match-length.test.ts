/*
 * Checks the lengths and taints that tokens report after a parse. Each case picks tokens by their
 * start offset in the source and reads fields that may be worked out only at that moment. The
 * cases centre on groups and the references to them, where one token's answer depends on
 * another's.
 */
import { describe, expect, it } from "vitest";
import { parsePattern, tokenAt } from "../test-parser.ts";

const parse = (source: string) => parsePattern(source).tokens;
const unbounded = Number.POSITIVE_INFINITY;

describe("match lengths", () => {
  // A quantifier on a quoted literal repeats only its last character, so "\Qabc\E{2}" gives 2 + 1
  // * 2 = 4. A reference takes the group's body without its quantifier, so "\1" after "(a){3}" has
  // length 1, not 3.
  it.each([
    ["a{2,5}", 0, 2, 5, true],
    ["a*", 0, 0, unbounded, false],
    ["(?:)*", 0, 0, 0, false],
    ["(ab|c)", 0, 1, 2, true],
    ["(ab|cd)", 0, 2, 2, true],
    ["(a+|b){2}", 0, 2, unbounded, false],
    ["(a)\\1", 3, 1, 1, true],
    ["(a)(?(1)bc)", 3, 0, 2, true],
    ["(a){3}\\1", 6, 1, 1, true],
    ["\\k<n>(?<n>ab)", 0, 2, 2, true],
    ["\\Qabc\\E+", 0, 3, unbounded, false],
    ["\\Qabc\\E{2}", 0, 4, 4, true],
    ["(?=ab)", 0, 0, 0, true],
    ["[ab]", 0, 1, 1, true],
    ["[ab]", 1, 0, 0, true],
    ["(a\\1)", 0, undefined, undefined, false],
    ["(a\\1)", 2, undefined, undefined, false],
    ["(a", 0, undefined, undefined, false],
    ["\\1", 0, undefined, undefined, false],
  ])("%s at %i: %s to %s", (source, start, min, max, isStructurallyLimited) => {
    expect(tokenAt(parse(source), start)).toMatchObject({
      matchLength: min === max ? max : undefined,
      minMatchLength: min,
      maxMatchLength: max,
      isStructurallyLimited,
    });
  });

  it("follow a long chain of references without a deep call stack", () => {
    // Each group refers to the one before it, so every link adds one unit: 1 + 4000 = 4001.
    const links = Array.from({ length: 4000 }, (_, n) => `(?<n${n + 1}>\\k<n${n}>)`);
    const [pattern] = parse(`(?<n0>a)${links.join("")}`);
    expect(pattern?.matchLength).toBe(4001);
    expect([...pattern!.taint]).toEqual(["backreference"]);
  });
});

describe("taints", () => {
  const taintsAt = (source: string, ...starts: number[]) => {
    const tokens = parse(source);
    const listed = starts.map((start) => tokenAt(tokens, start));
    // The whole pattern's taints come first in the result, ahead of those at the requested
    // offsets; sorting makes the order in which taints were added irrelevant.
    return [tokens[0]!, ...listed].map(({ taint }) => [...taint].sort().join(" "));
  };

  it("stop at a lookahead but not at a lookbehind", () => {
    expect(taintsAt("(?=\\1)(a)", 0)).toEqual(["", "backreference"]);
    expect(taintsAt("(?<=(a)\\1)", 0)).toEqual(["backreference", "backreference"]);
  });

  it("reach references through the group that they name, also one that comes later", () => {
    const both = "backreference code-unit";
    // The pattern gets "code-unit" from the named group itself, while "backreference" stays inside
    // the lookahead.
    expect(taintsAt("(?=\\k<n>)(?<n>\\C)", 3, 0)).toEqual(["code-unit", both, both]);
  });

  it("mark a reference to a name that two groups share", () => {
    const taints = "backreference duplicate-name-backreference";
    expect(taintsAt("(?<n>a)(?<n>b)\\k<n>", 14)).toEqual([taints, taints]);
  });
});
