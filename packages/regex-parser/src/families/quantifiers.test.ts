/*
 * Parses short patterns and checks the bounds and behavior of their quantifiers, and the links
 * between a quantifier and what it repeats. The `parse` helper holds the grammar and lets a test
 * swap in a quantifier tokenizer with other options. When a quantifier can't apply, the tests
 * expect an error code on its token and no `quantifiedToken`.
 */
import { describe, expect, test } from "vitest";
import { ParserErrorCode as Code } from "../frame/error-codes.ts";
import type { Token } from "../frame/tokens.ts";
import { parseWith } from "../test-parser.ts";
import { charClassCloseTokenizer, charClassOpenTokenizer } from "./character-classes/index.ts";
import { plainTextTokenizer } from "./escapes/index.ts";
import {
  alternatorTokenizer,
  capturingGroupTokenizer,
  groupCloseTokenizer,
} from "./groups/index.ts";
import { anchorTokenizer } from "./meta-tokens.ts";
import {
  createQuantifierToken,
  quantifierModifierTokenizer,
  quantifierTokenizer,
} from "./quantifiers.ts";

const unbounded = Number.POSITIVE_INFINITY;
const modifiers = { supportsLazy: true, supportsPossessive: true };

function parse(source: string, quantifiers = quantifierTokenizer(modifiers), flags = ""): Token[] {
  // A "?" right behind a quantifier belongs to that quantifier's own token. The modifier tokenizer
  // is for one that stands apart, and comes first because the quantifier tokenizer could read that
  // "?" as well.
  const grammar = {
    tokenizers: [
      quantifierModifierTokenizer(modifiers),
      quantifiers,
      anchorTokenizer(),
      capturingGroupTokenizer(),
      alternatorTokenizer(),
      groupCloseTokenizer(),
      charClassOpenTokenizer(),
      charClassCloseTokenizer(),
      plainTextTokenizer(),
    ],
  };
  // Tokens without text are dropped, so that indexes follow the visible pieces of the source.
  return parseWith(grammar, source, { flags }).tokens.filter(({ string }) => string !== "");
}

// The last column describes the repeated token, whose lengths already include the repetition:
// "a{2,5}+" makes the one character "a" match 2 to 5.
test.each<[string, object, object]>([
  ["a*", { from: 0, to: unbounded, behavior: "normal" }, { minMatchLength: 0 }],
  ["a+?", { from: 1, to: unbounded, behavior: "lazy" }, { maxMatchLength: unbounded }],
  ["a??", { from: 0, to: 1, behavior: "lazy" }, { minMatchLength: 0, maxMatchLength: 1 }],
  ["a{2,5}+", { from: 2, to: 5, behavior: "possessive" }, { minMatchLength: 2, maxMatchLength: 5 }],
  ["a{3}", { from: 3, to: 3, acceptsQuantifierModifier: true }, { matchLength: 3 }],
  ["a{3,}", { from: 3, to: unbounded }, { isStructurallyLimited: false }],
])("%s", (source, bounds, target) => {
  const [a, quantifier] = parse(source);
  expect(quantifier).toMatchObject({ ...bounds, error: undefined, quantifiedToken: a });
  expect(a).toMatchObject({ ...target, quantifier });
});

test("a quantifier behind a group or a class repeats all of it", () => {
  const [opener, , , closer, quantifier] = parse("(ab){2}");
  expect(closer?.quantifier).toBe(quantifier);
  expect(opener?.quantifier).toBe(quantifier);
  // Two characters, repeated twice.
  expect(opener?.matchLength).toBe(4);
});

// "a{5,3}" has a fitting target and still gets no `quantifiedToken`, because its range is wrong.
// `findLast` matters for "a**", where the first star is valid and the second is the one that
// fails.
test.each([
  ["*", Code.QUANTIFIER_TARGET_MISSING],
  ["(*)", Code.QUANTIFIER_AFTER_GROUP_OPEN],
  ["a|*", Code.QUANTIFIER_TARGET_NOT_QUANTIFIABLE],
  ["^*", Code.QUANTIFIER_TARGET_NOT_QUANTIFIABLE],
  ["a**", Code.QUANTIFIER_TARGET_NOT_QUANTIFIABLE],
  ["a)*", Code.QUANTIFIER_TARGET_INVALID],
  ["a{5,3}", Code.QUANTIFIER_RANGE_OUT_OF_ORDER],
])("%s can't repeat", (source, error) => {
  const quantifier = parse(source).findLast(({ type }) => type === "quantifier");
  expect(quantifier).toMatchObject({ error, quantifiedToken: undefined });
});

describe("braces", () => {
  const isQuantifier = (source: string, options: Parameters<typeof quantifierTokenizer>[0]) =>
    parse(source, quantifierTokenizer(options))[1]?.type === "quantifier";

  // An implicit zero fills in the lower bound only when an upper one is written, so "{,3}" counts
  // while "{}" and "{,}" don't.
  test.each([
    ["a{2}", {}, true],
    ["a{}", { supportsImplicitZero: true }, false],
    ["a{,}", { supportsImplicitZero: true }, false],
    ["a{,3}", { supportsImplicitZero: true }, true],
    ["a{,3}", {}, false],
    ["a{ 2\t, 3 }", { normalizeSpaces: true }, true],
    ["a{ 2 , 3 }", { supportsUnicodeWhitespace: true }, true],
    ["a{ 2, 3 }", {}, false],
    ["a{2", {}, false],
    ["a{٢}", { supportsUnicodeDigits: true }, true],
    ["a{٢}", {}, false],
  ])("%s with %o", (source, options, expected) => {
    expect(isQuantifier(source, options)).toBe(expected);
  });
});

// Bounds above the limit are kept as read and only gain an error. A number of 400 nines is too
// large for a double and becomes infinity, which passes only when `maxValue` is infinite too.
test.each([
  ["{2,3}", 5, { from: 2, to: 3, error: undefined }],
  ["{,3}", 5, { from: 0, to: 3, error: undefined }],
  ["{ ٢ ,\u00a0٣ }", 5, { from: 2, to: 3, error: undefined }],
  ["{1,6}", 5, { from: 1, to: 6, error: Code.QUANTIFIER_TOO_LARGE }],
  [`{${"9".repeat(400)}}`, 5, { from: unbounded, to: unbounded, error: Code.QUANTIFIER_TOO_LARGE }],
  [`{${"9".repeat(400)}}`, unbounded, { from: unbounded, to: unbounded, error: undefined }],
])("the bounds of %s up to %d", (text, maxValue, expected) => {
  const quantifiers = quantifierTokenizer({
    supportsImplicitZero: true,
    supportsUnicodeDigits: true,
    supportsUnicodeWhitespace: true,
    tokenFn: (context) => createQuantifierToken(context, { maxValue }),
  });
  expect(parse(`a${text}`, quantifiers)[1]).toMatchObject(expected);
});

test("a modifier turns the flavour's own laziness round", () => {
  const lazy = quantifierTokenizer({
    ...modifiers,
    tokenFn: (context) => createQuantifierToken(context, { defaultLazy: true }),
  });
  // The empty objects stand for "a" and "b"; the "?" makes four tokens, not five, as it is part of
  // the second quantifier.
  expect(parse("a*b*?", lazy)).toMatchObject([
    {},
    { behavior: "lazy" },
    {},
    { behavior: "normal" },
  ]);
});

test("ignored whitespace may part a quantifier from its modifier", () => {
  // Flag "x" makes the space ignorable, so the first "?" reaches back and turns the finished star
  // lazy. The star takes no second modifier, which leaves the last "?" a quantifier with nothing
  // it may repeat.
  const [a, star, , modifier, second] = parse("a* ??", undefined, "x");
  expect(star).toMatchObject({ behavior: "lazy", modifierToken: modifier, quantifiedToken: a });
  expect(modifier).toMatchObject({ type: "quantifier-modifier", modifiedToken: star });
  expect(second).toMatchObject({
    type: "quantifier",
    error: Code.QUANTIFIER_TARGET_NOT_QUANTIFIABLE,
  });
});
