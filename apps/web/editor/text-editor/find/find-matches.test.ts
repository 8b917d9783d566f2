/*
 * Checks, on one shared document, which ranges a query yields and how a selection maps to a result
 * number.
 */
import { SearchQuery } from "@codemirror/search";
import { EditorSelection, EditorState } from "@codemirror/state";
import { expect, test } from "vitest";
import { findAllMatches, getCurrentMatch } from "./find-matches.ts";

const state = EditorState.create({ doc: "a.b a.b\na.b acb A.B" });

test("a query is taken as it stands, and counts the selected result", () => {
  const found = findAllMatches(state, new SearchQuery({ search: "a.b", literal: true }));
  expect(found.map(({ from }) => from)).toEqual([0, 4, 8, 16]);
  const current = (from: number, to: number) =>
    getCurrentMatch(found, EditorSelection.range(from, to));
  // 8 to 10 starts at the third result but ends one character early, and 5 starts no result, so
  // both give 0.
  expect([current(8, 11), current(8, 10), current(5, 5), current(16, 19)]).toEqual([3, 0, 0, 4]);
});

test("nothing is found by an empty query", () => {
  expect(findAllMatches(state, new SearchQuery({ search: "" }))).toEqual([]);
});
