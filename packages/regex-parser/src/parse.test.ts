import { expect, it } from "vitest";
import type { ParserOptions } from "./frame/state.ts";
import { parseRegex, parseSubstitution } from "./parse.ts";
import { reparseLike } from "./queries/reparse.ts";

const options: ParserOptions = { flavor: "pcre2", flags: "" };

it("gives an empty pattern its first alternative and nothing else", () => {
  const { tokens, patternError, state } = parseRegex("", options);
  expect(tokens).toEqual(state.tables.patternAlternators);
  expect(tokens).toHaveLength(1);
  expect(patternError).toBe(false);
  expect(parseSubstitution("", options).tokens).toEqual([]);
});

it("remembers the last result for the very same options record", () => {
  const first = parseRegex("ab", options);
  parseSubstitution("xy", options);
  expect(parseRegex("ab", options)).toBe(first);
  expect(parseRegex("ab", { ...options })).not.toBe(first);
  expect(parseRegex("ab", options)).not.toBe(first);
});

it("parses another text under the settings of an earlier parse", () => {
  const settings: ParserOptions = {
    flavor: "pcre2",
    flags: "xi",
    delimiter: "~",
    featureFlags: { pcre2: { callouts: false } },
    decomposeQuotedLiterals: true,
  };
  const earlier = parseRegex("a", settings);
  const later = reparseLike("b", earlier);
  expect(later.source).toBe("b");
  expect(later.state.env).toEqual(earlier.state.env);
  expect(later.state.flags.initial).toEqual(["x", "i"]);
  expect(reparseLike("b", earlier)).toBe(later);
  expect(reparseLike("b", parseSubstitution("a", settings)).state.env.mode).toBe("substitution");
});
