/*
 * Checks which lines of an explanation stand open, at the start and around a selected token, on
 * nodes that come from really parsed patterns.
 */
import { expect, test } from "vitest";
import { explainPattern } from "../pattern/explain-pattern.ts";
import type { ExplanationNode } from "../pattern/explanation-node.ts";
import { findSelection, getDefaultExpandedNodes } from "./tree-lines.ts";

const explain = (regex: string) => explainPattern(regex, { flavor: "pcre2", flags: "" }).nodes;

test("the first groups stand open, in reading order", () => {
  const nodes = explain(`(a(b)c)${"(d)".repeat(40)}`);
  // Such as the flags, which stand behind all of them.
  const aboutAll: ExplanationNode = { ...nodes[0]!, token: null };
  const expanded = getDefaultExpandedNodes([...nodes, aboutAll]);
  // The limit of 25 is used up by the outer group, the group inside it and 23 of the 40 copies,
  // hence slice(1, 24). The line with the null token is added on top of the limit.
  expect([...expanded]).toEqual([nodes[0], nodes[0]!.children[1], ...nodes.slice(1, 24), aboutAll]);
});

test("what is around a selected part opens, not the part itself", () => {
  const [outer, other] = explain("(a(b|c)+)(d)");
  const [, inner] = outer!.children;
  const [, alternative] = inner!.children;
  const find = (tokenId: number | null) => findSelection([outer!, other!], tokenId);
  // A single quantifier on a group has no line of its own: its id is appended to the tokenIds of
  // the group, so the last id selects the group.
  const quantifierId = inner!.tokenIds.at(-1)!;
  expect(find(quantifierId)).toEqual({ selected: inner, around: new Set([outer]) });
  expect(find(alternative!.source.id)).toEqual({
    selected: alternative,
    around: new Set([inner, outer]),
  });
  expect(find(null)).toEqual({ selected: null, around: new Set() });
});
