import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { quickrefEntries } from "../content/categories.ts";
import { everyFlavor, type QuickrefEntry } from "../content/entry.ts";
import { filterQuickrefEntries } from "./filter-entries.ts";

const find = (term: string, flavor: RegexFlavor) =>
  filterQuickrefEntries(quickrefEntries.ALL_TOKENS, term, flavor).map(({ token }) => token);

test.each([
  ["digit", String.raw`\d`],
  ["whole word", String.raw`\b`],
  ["any character", "."],
  ["everything except", "[^abc]"],
  ["white space", String.raw`\s`],
  ["either or", "a|b"],
  ["optional", "a?"],
  ["at least one", "a+"],
  ["exactly three times", "a{3}"],
  ["as few as possible", "a*?"],
  ["start of line", "^"],
  ["not followed by", "(?!...)"],
  ["preceded by", "(?<=...)"],
  ["same word again", String.raw`\#`],
  ["without capturing", "(?:...)"],
  ["if then else", "(?(1)yes|no)"],
  ["nested parentheses", "(?R)"],
  ["ignore case", "i"],
  ["dot matches newline", "s"],
  ["make uppercase", String.raw`\U`],
])("who asks for %j finds %s among the first three", (question, token) => {
  const flavors = everyFlavor.filter((flavor) => find(token, flavor).includes(token));
  const missed = flavors.filter((flavor) => !find(question, flavor).slice(0, 3).includes(token));
  expect(missed).toEqual([]);
});

test("a term is sought in tokens, titles and keywords", () => {
  const entry = (token: string, title: string, keywords: string): QuickrefEntry => ({
    token,
    title,
    keywords,
    description: "",
    flavors: ["pcre2"],
  });
  const entries = [entry("(?R)", "Again", "U+0009 line feed"), entry("x", "Free spacing", "lined")];
  const findIn = (term: string) =>
    filterQuickrefEntries(entries, term, "pcre2").map(({ token }) => token);
  expect(findIn("")).toEqual(["(?R)", "x"]);
  expect(findIn("?r")).toEqual(["(?R)"]);
  expect(findIn("ee spac")).toEqual(["x"]);
  expect(findIn("u+0009")).toEqual(["(?R)"]);
  // One whole keyword is enough; of beginnings every word needs one.
  expect(findIn("Line something")).toEqual(["(?R)"]);
  expect(findIn("lin fe")).toEqual(["(?R)"]);
  expect(filterQuickrefEntries(entries, "", "java")).toEqual([]);
});
