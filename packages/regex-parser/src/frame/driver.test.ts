/*
 * Checks the driver through whole parses and by direct calls to two of its steps, reading one
 * token and applying a token's checks. The direct calls need a scanner, a state or a token list
 * set up by hand.
 */
import { describe, expect, it } from "vitest";
import { parsePattern, tokenAt } from "../test-parser.ts";
import { applyRevalidation, readNextToken } from "./driver.ts";
import { RegexScanner } from "./scanner.ts";
import { createParserState } from "./state.ts";

const parse = (source: string, options = {}) => parsePattern(source, options);

describe("runTokenizers", () => {
  it("lists tokens in source order, children after their parent", () => {
    const { tokens } = parse("(a)");
    const listed = tokens.map(({ type, kind, string }) => `${type} ${kind} ${string}`);
    expect(listed).toEqual([
      "alternator pattern ",
      "group capturing (",
      "alternator group ",
      "text plain a",
      "group capturing )",
    ]);
  });

  it("leaves no faulty token quantifiable", () => {
    const { tokens, state } = parse("(a)b)");
    // The number is a position in the source: the second ")" has no group left to close.
    const stray = tokenAt(tokens, 4);
    expect(stray.error).toBeDefined();
    expect(stray.quantifiable).toBe(false);
    expect(state.status.patternError).toBe(true);
    expect(parse("(a)b").state.status.patternError).toBe(false);
  });

  it("remembers the flags behind a token", () => {
    const { tokens } = parse("(?i)a");
    // The flags are recorded before the token takes effect, so "(?i)" itself still has none as
    // current and shows "i" only under "after".
    expect(tokenAt(tokens, 0).stateData.flags).toEqual({ initial: [], current: [], after: ["i"] });
    expect(tokenAt(tokens, 4).stateData.flags.current).toEqual(["i"]);
  });

  // The last column is where "z" starts. What stands between the hyphen and "z" must not become
  // the range's right end.
  it.each([
    ["a comment", "[a-#c\nz]", { flavor: "java", flags: "x" }, 6],
    ["the frame of a split quoted literal", "[a-\\Qzy\\E]", { decomposeQuotedLiterals: true }, 5],
  ])("ends a range behind %s", (_, source, options, end) => {
    const { tokens, errors } = parse(source, options);
    const right = tokens.find(({ position, string }) => position.start === end && string === "z");
    expect(errors).toEqual([]);
    expect(tokenAt(tokens, 2)).toMatchObject({ type: "character-range", rightToken: right });
  });
});

it("names the position that no tokenizer takes", () => {
  const state = createParserState("regex", { flavor: "pcre", flags: "" });
  const scanner = new RegexScanner("ab");
  // One step forward makes the position in the message 1, not 0.
  scanner.next();
  expect(() => readNextToken([], scanner, state)).toThrow(
    "There was no tokenizer that could parse the regex '1'",
  );
});

it("puts what a check returns in the token's place, in the list and in the tree", () => {
  const parsed = parse("abc");
  // The copy matters because the checks splice the list in place.
  const tokens = [...parsed.tokens];
  const [a, b, c] = tokens.slice(1);
  // The first check swaps "b" for "c" and "a", which turns "abc" into "acac"; the second returns
  // nothing and so changes nothing.
  applyRevalidation({ token: b!, checks: [() => [c!, a!], () => undefined] }, tokens, parsed.state);
  expect(tokens.map(({ string }) => string).join("")).toBe("acac");
  expect(a!.parent?.children).toEqual(tokens.slice(1));
});
