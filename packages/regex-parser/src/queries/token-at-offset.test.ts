/*
 * Checks which token covers an offset and which one stands before it, with both written as type
 * and text. An offset at the very end of the source is covered by nothing, yet still has a
 * previous token.
 */
import { expect, it } from "vitest";
import { parsePattern } from "../test-parser.ts";
import { getTokenAtOffset } from "./token-at-offset.ts";

/** Type and text of what contains the offset and of what stands before it. */
function find(source: string, offset: number, options = {}): string[] {
  const { tokens } = parsePattern(source, options);
  const { containingToken, previousToken } = getTokenAtOffset(tokens, offset);
  return [containingToken, previousToken].map((token) =>
    token ? `${token.type} ${token.string}` : "none",
  );
}

// The alternators with no text after their type are empty tokens: they can precede an offset but
// cover none.
it.each([
  ["", 0, "none", "alternator "],
  ["(a)", 0, "group (", "alternator "],
  ["(a)", 1, "text a", "alternator "],
  ["(a)", 3, "none", "group )"],
  ["ab+", 2, "quantifier +", "text b"],
])("%s at %i", (source, offset, containing, previous) => {
  expect(find(source, offset)).toEqual([containing, previous]);
});

it("finds the character inside a split quoted literal, and the literal at its quotes", () => {
  const options = { decomposeQuotedLiterals: true };
  // Offset 3 is "b", while offset 1 lies in the opening quote, which only the whole literal
  // covers.
  expect(find("\\Qab\\E", 3, options)).toEqual(["text b", "text a"]);
  expect(find("\\Qab\\E", 1, options)[0]).toBe("text \\Qab\\E");
});

it("finds nothing in an empty list", () => {
  expect(getTokenAtOffset([], 0)).toEqual({});
});
