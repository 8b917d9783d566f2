import { expect, test } from "vitest";
import { explainPattern } from "../pattern/explain-pattern.ts";
import { findSelection, getDefaultExpandedNodes } from "./tree-lines.ts";

const explain = (regex: string) => explainPattern(regex, { flavor: "pcre2", flags: "" }).nodes;

test("the first groups stand open, in reading order", () => {
  const nodes = explain(`(a(b)c)${"(d)".repeat(40)}`);
  const expanded = getDefaultExpandedNodes(nodes);
  expect([...expanded]).toEqual([nodes[0], nodes[0]!.children[1], ...nodes.slice(1, 24)]);
});

test("what is around a selected part opens, not the part itself", () => {
  const [outer, other] = explain("(a(b|c)+)(d)");
  const [, inner] = outer!.children;
  const [, alternative] = inner!.children;
  const find = (tokenId: number | null) => findSelection([outer!, other!], tokenId);
  const quantifierId = inner!.tokenIds.at(-1)!;
  expect(find(quantifierId)).toEqual({ selected: inner, around: new Set([outer]) });
  expect(find(alternative!.source.id)).toEqual({
    selected: alternative,
    around: new Set([inner, outer]),
  });
  expect(find(null)).toEqual({ selected: null, around: new Set() });
});
