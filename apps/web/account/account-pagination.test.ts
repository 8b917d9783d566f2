/*
 * Checks which page links are shown, with … for a gap, near the start, middle and end of a list.
 */
import { expect, test } from "vitest";
import { listPageLinks } from "./account-pagination.tsx";

test.each([
  [1, 1, ""],
  [2, 1, "1 2"],
  [3, 1, "1 2 3"],
  [10, 4, "1 2 3 4 5 6 … 10"],
  [10, 5, "1 … 3 4 5 6 7 … 10"],
  [10, 10, "1 … 8 9 10"],
])("of %i pages, page %i links %s", (pages, current, links) => {
  const shown = listPageLinks(pages, current).map((page) => page ?? "…");
  expect(shown.join(" ")).toBe(links);
});
