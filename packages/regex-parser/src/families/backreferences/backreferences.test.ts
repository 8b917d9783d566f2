/*
 * Checks how references are read, and what becomes of them once the whole pattern is known. Most
 * cases go through a complete parse, since a missing group shows up only in the checks after the
 * pass. The .NET cases also follow a reference that turns into octal text, with its quantifier.
 * The last test exercises the lazy property by itself.
 */
import { expect, test } from "vitest";
import { parsePattern, tokenAt } from "../../test-parser.ts";
import { defineLazyProperty } from "./index.ts";

test.each([
  ["(a)\\1", []],
  ["\\2(a)(b)", []],
  ["\\k<g>(?<g>x)", []],
  ["\\8", ["\\8 BACKREFERENCE_NUMBER_OUT_OF_RANGE"]],
  ["\\k<h>(?<g>x)", ["\\k<h> BACKREFERENCE_TARGET_MISSING"]],
  ["\\k<g", ["\\k<g REFERENCE_CLOSING_DELIMITER_MISSING"]],
  ["\\k'g>", ["\\k'g REFERENCE_CLOSING_DELIMITER_MISSING"]],
  ["\\k<>", ["\\k<> REFERENCE_NAME_OR_NUMBER_MISSING"]],
  ["\\kx", ["\\k REFERENCE_NAME_OR_NUMBER_MISSING"]],
  ["\\k<1a>", ["\\k<1a> REFERENCE_NAME_STARTS_WITH_DIGIT"]],
])("finds the errors of %s", (pattern, errors) => {
  expect(parsePattern(pattern).errors).toEqual(errors);
});

// One group is open, so 12 and 19 exceed the count and are octal, while 91 passes on its first
// digit alone. A leading zero rules out a reference at once.
test.each([
  ["(a)\\12", "text-escape"],
  ["(a)\\012", "text-escape"],
  ["(a)\\19", "text-escape"],
  ["(a)\\91", "backreference"],
])("a number that no group has so far is a reference only from 8 on: %s", (pattern, type) => {
  expect(tokenAt(parsePattern(pattern).tokens, 3).type).toBe(type);
});

// At most three digits form the octal part: \1234 gives \123, which is 64 + 16 + 3 = 83, and a
// plain "4". \400 is 256, whose low byte is 0. \18 fails because its second digit is not octal,
// and \12345678901 because numbers above the .NET limit are refused before octal is tried.
test.each([
  ["\\12", ["octal \\12 10"], []],
  ["\\1234", ["octal \\123 83", "plain 4 52"], []],
  ["\\400", ["octal \\400 0"], []],
  ["\\18", [], ["\\18 BACKREFERENCE_NUMBER_OUT_OF_RANGE"]],
  ["\\1", [], ["\\1 BACKREFERENCE_NUMBER_OUT_OF_RANGE"]],
  ["\\k<12>", [], ["\\k<12> BACKREFERENCE_NUMBER_OUT_OF_RANGE"]],
  ["\\k<1", [], ["\\k<1 REFERENCE_CLOSING_DELIMITER_MISSING"]],
  ["\\99999999999", [], ["\\99999999999 BACKREFERENCE_NUMBER_OUT_OF_RANGE"]],
  ["\\12345678901", [], ["\\12345678901 BACKREFERENCE_NUMBER_OUT_OF_RANGE"]],
  ["\\<br\\>", [], []],
  ["\\'n'\\<n>\\k<n>(?<n>x)", [], []],
])("without a group, the .NET reference %s is octal text or an error", (pattern, texts, errors) => {
  const result = parsePattern(pattern, { flavor: "dotnet" });
  // Digits split off a reference keep its syntax, which tells them from ordinary text.
  const octalText = result.tokens.flatMap((token) =>
    "charCode" in token && token.syntax ? [`${token.kind} ${token.string} ${token.charCode}`] : [],
  );
  expect(octalText).toEqual(texts);
  expect(result.errors).toEqual(errors);
});

test("a quantifier after an octal reading repeats its last character only", () => {
  const { tokens } = parsePattern("a\\1234+", { flavor: "dotnet" });
  const [pattern, , octal, digit, quantifier] = tokens;
  expect(octal?.quantifier).toBeUndefined();
  expect(digit?.quantifier).toBe(quantifier);
  expect(quantifier).toHaveProperty("quantifiedToken", digit);
  expect(quantifier?.relatedTokens).toEqual([digit]);
  // The pattern's minimum is 3: one each for "a", the octal escape and the repeated digit.
  expect([octal, digit, pattern].map((token) => token?.minMatchLength)).toEqual([1, 1, 3]);
  expect(digit?.maxMatchLength).toBe(Number.POSITIVE_INFINITY);
});

test("without backtracking, .NET refuses references", () => {
  const { errors } = parsePattern("(a)\\1", { flavor: "dotnet", flags: "N" });
  expect(errors).toEqual(["\\1 DOTNET_TOKEN_NON_BACKTRACKING_NOT_ALLOWED"]);
});

test("a lazy property is computed at the first read only, unless it is not to be kept", () => {
  const record = { kept: 0, fresh: 0 };
  let reads = 0;
  const count = () => ++reads;
  defineLazyProperty(record, "kept", count);
  defineLazyProperty(record, "fresh", count, { cache: false, enumerable: true });
  // Both properties share one counter: "kept" stays at 1, while "fresh" moves on to 2 and 3.
  expect([record.kept, record.kept, record.fresh, record.fresh]).toEqual([1, 1, 2, 3]);
  expect(Object.keys(record)).toEqual(["fresh"]);
});
