/*
 * Checks how tokens are built, marked with errors and related to each other. Most cases parse a
 * short pattern and pick tokens by the offset at which they start, so the numbers passed to
 * `tokenAt` are positions in the source, not indexes. Two cases call `constructToken` directly on
 * a context made by hand, without a parse.
 */
import { describe, expect, it } from "vitest";
import { parsePattern, tokenAt } from "../test-parser.ts";
import { ParserErrorCode } from "./error-codes.ts";
import { createParserState } from "./state.ts";
import { createContext, type TokenContext } from "./templates.ts";
import {
  constructToken,
  isWithinEnclosingLookbehind,
  relateTokens,
  setTokenError,
} from "./tokens.ts";

const parse = (source: string) => parsePattern(source).tokens;

function createTestContext(): TokenContext {
  const state = createParserState("regex", { flavor: "pcre2", flags: "" });
  return createContext(state, { start: 0, end: 1 }, "x");
}

describe("constructToken", () => {
  it("gives tokens inside a class no length and no quantifier", () => {
    // The opener at 0 carries the length 1 for the whole class, so the member at 1 adds 0.
    const tokens = parse("[a]");
    expect(tokenAt(tokens, 0)).toMatchObject({ matchLength: 1, quantifiable: true });
    expect(tokenAt(tokens, 1)).toMatchObject({ matchLength: 0, quantifiable: false });
    expect(tokenAt(tokens, 1).parent).toBe(tokenAt(tokens, 0));
  });

  it("refuses a token that can have no length", () => {
    // Wrapped in a function because `toThrow` has to make the call itself to catch the error.
    const build = () => constructToken("comment", createTestContext(), { comment: "" }, "line");
    expect(build).toThrow("not eligible for dynamic length calculation: comment");
  });

  it("works out a length that its constructor left empty", () => {
    // With no children there is nothing to add up, hence 0.
    const fields = { alternativeNumber: 0, children: [], invisible: true, matchLength: undefined };
    const token = constructToken("alternator", createTestContext(), fields, "pattern");
    expect(token.matchLength).toBe(0);
  });
});

describe("setTokenError", () => {
  it("marks both parentheses and the quantifier, and keeps the first error", () => {
    const tokens = parse("(a)+");
    setTokenError(tokenAt(tokens, 0), ParserErrorCode.GROUP_INCOMPLETE);
    // Offset 2 is the ")", which already has the opener's error, so this second code must not
    // stick.
    setTokenError(tokenAt(tokens, 2), ParserErrorCode.GROUP_NESTING_TOO_DEEP);
    const errors = [0, 2, 3].map((start) => tokenAt(tokens, start).error);
    // A set of one proves that all three agree; a token left without an error would add
    // `undefined` as a second member.
    expect(new Set(errors)).toEqual(new Set([ParserErrorCode.GROUP_INCOMPLETE]));
    expect(tokenAt(tokens, 1).error).toBeUndefined();
  });
});

it("relates two tokens once, whoever asks", () => {
  const tokens = parse("ab");
  const [a, b] = [tokenAt(tokens, 0), tokenAt(tokens, 1)];
  relateTokens(a, b);
  // The reversed call must not add a duplicate to either list.
  relateTokens(b, a);
  expect([a.relatedTokens, b.relatedTokens]).toEqual([[b], [a]]);
});

it("tells what stands in the lookbehinds around a token", () => {
  const tokens = parse("a(?<=(b)c)d");
  const within = (token: number, other: number) =>
    isWithinEnclosingLookbehind(tokenAt(tokens, token), tokenAt(tokens, other));
  // Offsets 5 and 8 are the "(" and the "c" inside the lookbehind; 0 and 10 are outside. The last
  // pair fails because "d" has no lookbehind around it.
  expect([within(8, 5), within(8, 0), within(8, 10), within(10, 5)]).toEqual([
    true,
    false,
    false,
    false,
  ]);
});
