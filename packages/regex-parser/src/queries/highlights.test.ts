/*
 * Checks which stretch of source text lights up for a token and for what it refers to. Each case
 * parses a pattern, picks the token at an offset, and cuts both extents back out of the source, so
 * expectations read as text instead of positions. An extent that is missing stays undefined
 * through the cut.
 */
import { expect, it } from "vitest";
import type { Span } from "../frame/tokens.ts";
import { parsePattern, tokenAt } from "../test-parser.ts";
import { getReferenceHighlights, getTokenHighlight, type TokenHighlight } from "./highlights.ts";

const parse = (source: string) => parsePattern(source).tokens;

/** Both extents as the text that they cover. */
function cut(source: string, { primary, secondary }: TokenHighlight): (string | undefined)[] {
  const text = (span: Span | undefined) => span && source.slice(span.start, span.end);
  return [text(primary), text(secondary)];
}

// The number is the offset of the token under test. For the quoted literal, the star at 6 repeats
// a token spanning 0 to 6; taking off the two characters of the end quote leaves 4, so "b" is 3 to
// 4.
it.each([
  ["a range for its end", "[a-b]", 3, "a-b", undefined],
  ["a class for its bracket", "[a-b]", 4, "[a-b]", undefined],
  ["a group for its parenthesis", "(ab)+", 3, "(ab)", undefined],
  ["a quantifier and its group", "(ab)+", 4, "+", "(ab)"],
  ["the last character of a quoted literal", "\\Qab\\E*", 6, "*", "b"],
  ["a reference and its group", "(a)\\1", 3, "\\1", "(a)"],
  ["a reference without a group", "\\1", 0, "\\1", undefined],
  ["an alternator and its alternative", "(a|bc+)", 2, "|", "bc+"],
  ["an empty alternative", "(a|)", 2, "|", undefined],
  ["only itself for a faulty parenthesis", "(a", 0, "(", undefined],
])("lights up %s", (_, source, start, primary, secondary) => {
  const highlight = getTokenHighlight(tokenAt(parse(source), start));
  expect(cut(source, highlight)).toEqual([primary, secondary]);
});

it("lights up the first alternative without a token of its own", () => {
  // The first token here is an invisible alternator, which has no text to light up, so only its
  // children's extent remains.
  const source = "ab|c";
  expect(cut(source, getTokenHighlight(parse(source)[0]!))).toEqual([undefined, "ab"]);
});

it("lights up both parentheses of a referenced group", () => {
  const source = "(a)\\1";
  const highlights = getReferenceHighlights(tokenAt(parse(source), 3));
  expect(highlights.map((highlight) => cut(source, highlight))).toEqual([
    ["\\1", undefined],
    [undefined, "("],
    [undefined, ")"],
  ]);
});
