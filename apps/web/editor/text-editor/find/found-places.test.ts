/*
 * Checks the numbering, the stepping and the completeness of the found places on short documents.
 * A helper runs each search to its end and also hands out the query's own cursor, which serves as
 * the reference for the faster plain search.
 */
import { SearchQuery } from "@codemirror/search";
import { EditorSelection, EditorState } from "@codemirror/state";
import { expect, test } from "vitest";
import { FoundPlaces } from "./found-places.ts";

async function find(doc: string, search: string) {
  const state = EditorState.create({ doc });
  const query = new SearchQuery({ search, literal: true });
  const found = new FoundPlaces();
  found.find(state, query);
  // A busy machine can take a pause in the middle of a short text.
  await found.whenComplete;
  const getNumber = (from: number, to: number) => found.getNumber(EditorSelection.range(from, to));
  return { found, getNumber, cursor: query.getCursor(state) };
}

test("a query is taken as it stands, and the selected result is counted", async () => {
  const { found, getNumber } = await find("a.b a.b\na.b acb A.B", "a.b");
  expect(found.count).toBe(4);
  expect([getNumber(8, 11), getNumber(8, 10), getNumber(5, 5), getNumber(16, 19)]).toEqual([
    3, 0, 0, 4,
  ]);
});

test("from the last result one comes to the first, and back", async () => {
  const { found } = await find("a.b a.b\na.b", "a.b");
  const path = [0];
  // Forward from 8 to 11, three places begin before 11, and 3 % 3 leads to the first; back from 0,
  // (-1 + 3) % 3 gives index 2, the place at 8.
  for (const step of [1, 1, 1, -1, -1] as const) {
    const from = path.at(-1)!;
    path.push(found.getNeighbour(EditorSelection.range(from, from + 3), step)!.from);
  }
  expect(path).toEqual([0, 4, 8, 0, 8, 4]);
  expect(found.getNeighbour(EditorSelection.range(2, 2), -1)).toEqual({ from: 0, to: 3 });
});

test("nothing is found by an empty query", async () => {
  expect((await find("a", "")).found.count).toBe(0);
});

test("finds the same as the search by which the editor goes from result to result", async () => {
  const doc = ["aAaa abA", "Éa ｆａ ﬁ aa\u0301", "Аа 漢字 aa 한a", "", "K\u212a k\r"].join("\n");
  // A query with "\n" or a character beyond ASCII skips the plain search for the whole document.
  for (const search of ["a", "aa", "AB", "e", "f", "fi", "k", " ", "а", "é", "a\n", "\r"]) {
    const { found, getNumber, cursor } = await find(doc, search);
    let count = 0;
    for (let step = cursor.next(); !step.done; step = cursor.next()) {
      expect(getNumber(step.value.from, step.value.to)).toBe(++count);
    }
    // The loop would not notice surplus places; the total does.
    expect(found.count).toBe(count);
  }
});
