/*
 * Runs the search over real rows, built from the suggestions for a short pattern, so the titles
 * and categories it matches are those the list shows.
 */
import { expect, test } from "vitest";
import { getSyntaxCompletions } from "../completion/syntax-completions.ts";
import { listOptions, suggest } from "../planning/marked-pattern.fixture.ts";
import { filterSuggestions } from "./filter-suggestions.ts";

const options = getSyntaxCompletions({ type: "syntax", options: listOptions(suggest("a¦")) });
const search = (query: string) => filterSuggestions(options, query).map(({ option }) => option);

test("a search looks for each word of the query on its own", () => {
  // A set, so rows that share a title count once.
  const descriptions = new Set(search("ahead LOOK").map(({ description }) => description));
  expect([...descriptions].sort()).toEqual([
    "Negative Lookahead",
    "Non-atomic Positive Lookahead",
    "Positive Lookahead",
  ]);
  expect(search("non_atomic")).toEqual(search("non-atomic"));
});

test("a category's name keeps all of it", () => {
  const groups = options.filter(({ category }) => category === "groups");
  expect(search("groups")).toEqual(groups);
  // A lone space leaves no words to look for, and a query without words keeps every option.
  expect(search(" ")).toEqual(options);
  expect(search("nothing like that")).toEqual([]);
});
