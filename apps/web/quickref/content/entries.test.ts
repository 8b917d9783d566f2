import { expect, test } from "vitest";
import { getFlavorInfo } from "../../engines/index.ts";
import { quickrefEntries } from "./categories.ts";
import plan from "./entries.txt?raw";
import { everyFlavor } from "./entry.ts";

/** A column for each flavor, one for "basic" and one for "has an example", then the token. */
function listEntries(): string[] {
  const { ALL_TOKENS: _, COMMON_TOKENS: __, ...topics } = quickrefEntries;
  return Object.entries(topics).flatMap(([topic, entries]) => [
    topic,
    ...entries.map(({ token, flavors, basic, example }) => {
      const columns = everyFlavor.map((flavor) => (flavors.includes(flavor) ? "x" : "."));
      return `${columns.join("")} ${basic ? "b" : "."}${example ? "e" : "."} ${token}`;
    }),
  ]);
}

test("every entry stands in its place, for its flavors", () => {
  expect(listEntries()).toEqual(plan.trimEnd().split("\n"));
});

test("each flavor has its number of entries in every category", () => {
  const counts = Object.entries(quickrefEntries).map(([category, entries]) => [
    category,
    entries.length,
    ...everyFlavor.map(
      (flavor) => entries.filter(({ flavors }) => flavors.includes(flavor)).length,
    ),
  ]);
  expect(counts.map((row) => row.join(" "))).toEqual([
    "ALL_TOKENS 295 170 208 76 72 81 84 94 93 100 59",
    "COMMON_TOKENS 32 25 25 26 25 25 27 25 27 24 13",
    "GENERAL_TOKENS 9 8 8 5 6 7 7 6 5 9 0",
    "CHARACTER_CLASSES 38 21 21 8 5 19 7 6 24 13 13",
    "META_SEQUENCES 56 42 42 19 14 18 24 18 20 22 2",
    "GROUP_CONSTRUCTS 81 51 61 8 12 4 11 19 5 1 1",
    "QUANTIFIERS 14 9 9 8 8 7 9 8 8 8 6",
    "ANCHORS 18 8 8 4 6 6 8 7 10 12 2",
    "FLAGS_MODIFIERS 31 10 19 8 7 5 9 6 8 4 4",
    "SUBSTITUTION 48 21 40 16 14 15 9 24 13 31 31",
  ]);
});

test("no example holds a sign that could end the pattern, unless its token does", () => {
  const broken = quickrefEntries.ALL_TOKENS.flatMap(({ token, flavors, example }) =>
    flavors
      .flatMap((flavor) => getFlavorInfo(flavor).delimiters)
      .filter((delimiter) => example?.regex?.includes(delimiter) && !token.includes(delimiter))
      .map((delimiter) => `${delimiter} in ${example?.regex}`),
  );
  expect(broken).toEqual([]);
});
