/*
 * Checks the search of the quick reference against its real entries: what people ask in everyday
 * words, other spellings of a term, and terms in translated catalogs. The last test uses two
 * made-up entries to pin down the matching rules one by one.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { updateTranslations } from "@sievelab/translations";
import { expect, test } from "vitest";
import { readCatalogs } from "../../../../scripts/texts/check-catalog.ts";
import { quickrefEntries } from "../content/categories.ts";
import { everyFlavor, type QuickrefEntry } from "../content/entry.ts";
import { filterQuickrefEntries } from "./filter-entries.ts";

const catalogs = readCatalogs();

/**
 * Gives the tokens in the order of the results, which the tests on rank depend on.
 */
const find = (term: string, flavor: RegexFlavor) =>
  filterQuickrefEntries(quickrefEntries.ALL_TOKENS, term, flavor).map(({ token }) => token);

test.each([
  ["digit", String.raw`\d`],
  ["whole word", String.raw`\b`],
  ["any character", "."],
  ["everything except", "[^abc]"],
  ["white space", String.raw`\s`],
  ["either or", "a|b"],
  ["star", "a*"],
  ["optional", "a?"],
  ["at least one", "a+"],
  ["exactly three times", "a{3}"],
  ["as few as possible", "a*?"],
  ["non-greedy", "a*?"],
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
  // Searching for the token itself shows which flavors have it; the question is put only to those.
  const flavors = everyFlavor.filter((flavor) => find(token, flavor).includes(token));
  // Collecting the flavors that fail lets one failure name them all.
  const missed = flavors.filter((flavor) => !find(question, flavor).slice(0, 3).includes(token));
  expect(missed).toEqual([]);
});

test.each([
  ["case-insensitive", "i"],
  ["look-ahead", "(?=...)"],
  ["back-reference", String.raw`\#`],
  ["free-spacing", "x"],
  ["zero-width", "(?!...)"],
  ["utf-8", "u"],
  ["parenthesis", "(...)"],
  ["subpattern", "(...)"],
  ["hash", "(?#...)"],
  ["ignore whitespace", "x"],
  ["u000a", String.raw`\n`],
  ["10", String.raw`\n`],
  ["substitution", "$1"],
])("%j finds %s", (term, token) => {
  // Only the presence of the token counts here, not its rank.
  expect(find(term, "pcre2")).toContain(token);
});

test.each([
  ["german", "Zeilenanfang", "^"],
  ["german", "wiederholen", "a*"],
  ["german", "Rückreferenz", String.raw`\#`],
  ["french", "debut de ligne", "^"],
  ["spanish", "inicio de línea", "^"],
  ["ru", "начало строки", "^"],
  ["pl", "początek wiersza", "^"],
  ["zh", "行首", "^"],
  ["ja", "行頭", "^"],
  ["tr", "iki sınıf", String.raw`[\w&&[^\d]]`],
])("in the catalog %s, %j finds %s first", (catalog, term, token) => {
  updateTranslations(catalogs.get(`${catalog}.json`)!);
  const [first] = find(term, "java");
  // The translations are shared by the whole module, so they are reset before the check: a failed
  // `expect` throws and would otherwise leave the catalog on for later tests.
  updateTranslations({});
  expect(first).toBe(token);
});

test("a term is sought in tokens, titles and keywords", () => {
  const entry = (token: string, title: string, keywords: string): QuickrefEntry => ({
    token,
    title,
    keywords,
    description: "",
    flavors: ["pcre2"],
  });
  // The keyword "lined" is there to begin like "line" without being that word.
  const entries = [entry("(?R)", "Again", "U+0009 line feed"), entry("x", "Free spacing", "lined")];
  const findIn = (term: string) =>
    filterQuickrefEntries(entries, term, "pcre2").map(({ token }) => token);
  expect(findIn("")).toEqual(["(?R)", "x"]);
  expect(findIn("?r")).toEqual(["(?R)"]);
  expect(findIn("ee spac")).toEqual(["x"]);
  expect(findIn("u+0009")).toEqual(["(?R)"]);
  // One whole keyword is enough; of beginnings every word needs one.
  expect(findIn("Line something")).toEqual(["(?R)"]);
  // Both entries have a keyword beginning with "lin", but only "feed" begins with "fe".
  expect(findIn("lin fe")).toEqual(["(?R)"]);
  // The flavor is checked first, so even an empty term finds nothing for a flavor that no entry
  // lists.
  expect(filterQuickrefEntries(entries, "", "java")).toEqual([]);
});
