/*
 * Checks the titles that getTokenTitle gives, both for tokens parsed from real patterns and for
 * descriptions written by hand. The parsed cases compare the whole list in token order, so an
 * extra token fails as much as a wrong word.
 */
import { parseRegex, type RegexFlavor, type SyntaxDescription } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { explanationContentToText } from "../content/content-to-text.ts";
import { getTokenTitle } from "./token-title.ts";

/**
 * Tokens with an empty string are dropped before titling, so the expected lists hold only tokens
 * that stand for written characters.
 */
const listTitles = (pattern: string, flavor: RegexFlavor) =>
  parseRegex(pattern, { flavor, flags: "" })
    .tokens.filter(({ string }) => string !== "")
    .map((token) => explanationContentToText(getTokenTitle(token)));

test.each<[string, RegexFlavor, string[]]>([
  ["\\z\\Z$", "pcre2", ["Absolute end of string", "End of string", "End of string"]],
  ["\\d\\D", "pcre2", ["Any digit", "Any non-digit"]],
  [
    "\\h\\H",
    "pcre2",
    ["Horizontal whitespace character", "Any non-horizontal whitespace character"],
  ],
  ["\\b\\B", "pcre2", ["A word boundary", "Non-word boundary"]],
  ["[^a]", "pcre2", ["Negated Character Class", "Text", "Character Class"]],
  ["[^]", "javascript", ["Negated Character Class"]],
  ["(?<n>a+)", "pcre2", ["Named Capturing Group", "Text", "Quantifier", "Named Capturing Group"]],
])("the tokens of %s in %s are titled %j", (pattern, flavor, titles) => {
  expect(listTitles(pattern, flavor)).toEqual(titles);
});

test("a quoted literal that is shown letter by letter has no title of its own", () => {
  expect(getTokenTitle({ type: "text", kind: "decomposed-quoted-literal" })).toBe("");
});

// The first two pair a type with a kind it has no title for, and the last is an anchor without an
// anchorKind, so each lookup ends in undefined.
test.each<SyntaxDescription>([
  { type: "meta", kind: "plain" },
  { type: "group", kind: "hex" },
  { type: "meta", kind: "anchor" },
])("%j has no title and is reported", (token) => {
  expect(() => getTokenTitle(token)).toThrow("Unexpected explanation value");
});
