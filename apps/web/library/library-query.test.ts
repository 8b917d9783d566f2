/*
 * Checks list addresses by reading a query and writing it back, so one expectation covers both
 * parsing and normalising. The second test puts changeSearch between the two steps to see which
 * order a new search text brings.
 */
import { expect, test } from "vitest";
import { changeSearch, createLibraryUrl, parseLibraryQuery } from "./library-query.ts";

// Flavours come out sorted and without the second python. The + is a space, which is not an empty
// search and therefore stays. An unknown order passes through unchanged.
test.each([
  ["", "/library"],
  [
    "filterFlavors=python&search=date&filterFlavors=javascript&filterFlavors=python&orderBy=RELEVANCE",
    "/library?filterFlavors=javascript&filterFlavors=python&orderBy=RELEVANCE&search=date",
  ],
  [
    "workspaceType=text-pipeline&filterFlavors=python&search=+",
    "/library?workspaceType=text-pipeline&search=+",
  ],
  ["orderBy=RELEVANCE", "/library"],
  ["orderBy=UNHEARD_OF", "/library?orderBy=UNHEARD_OF"],
])("the query %s is written as %s", (query, url) => {
  expect(createLibraryUrl(parseLibraryQuery(new URLSearchParams(query)))).toBe(url);
});

test("a search begins with the best hits, and ends with the order before", () => {
  const search = (query: string, text: string) =>
    createLibraryUrl(changeSearch(parseLibraryQuery(new URLSearchParams(query)), text));
  expect(search("", "date")).toBe("/library?orderBy=RELEVANCE&search=date");
  expect(search("orderBy=RELEVANCE&search=date", "")).toBe("/library");
  // A search was there already, so going from date to dates keeps the chosen order.
  expect(search("orderBy=MOST_RECENT&search=date", "dates")).toBe(
    "/library?orderBy=MOST_RECENT&search=dates",
  );
});
