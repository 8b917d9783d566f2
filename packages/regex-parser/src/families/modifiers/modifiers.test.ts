/*
 * Parses short patterns with small grammars and checks how flag modifiers and comments come out.
 * The tokenizers under test stand ahead of a shared list of ordinary ones, and `parseWith` runs
 * them all. The assertions then look at tokens, errors or the parser state recorded on a token. A
 * form that the options refuse shows up as another type of token.
 */
import { expect, test } from "vitest";
import { inlineModifiers } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { parseWith, tokenAt } from "../../test-parser.ts";
import { plainTextTokenizer } from "../escapes/index.ts";
import {
  alternatorTokenizer,
  capturingGroupTokenizer,
  groupCloseTokenizer,
} from "../groups/index.ts";
import { quantifierTokenizer } from "../quantifiers.ts";
import {
  commentGroupTokenizer,
  createModifierGroupToken,
  inlineModifierTokenizer,
  type LineCommentOptions,
  lineCommentTokenizer,
  type ModifierOptions,
  modifierGroupTokenizer,
} from "./index.ts";

const groups = [
  quantifierTokenizer({}),
  alternatorTokenizer(),
  capturingGroupTokenizer(),
  groupCloseTokenizer(),
  plainTextTokenizer(),
];
const parseModifiers = (options: ModifierOptions, pattern: string, flags = "") =>
  parseWith(
    { tokenizers: [inlineModifierTokenizer(options), modifierGroupTokenizer(options), ...groups] },
    pattern,
    { flags },
  );

const anyHyphen: ModifierOptions = {
  flags: inlineModifiers.dotnet,
  allowFlagRemoval: true,
  allowLoneHyphen: true,
  allowDanglingHyphen: true,
  allowMultipleHyphens: true,
};
/**
 * Accepts "(?i-:a)" but not "(?-:a)". The template lets the second slot be empty in both, so it is
 * `acceptsFlags` that refuses the hyphen without a flag before it.
 */
const danglingHyphen: ModifierOptions = {
  flags: inlineModifiers.javascript,
  allowFlagRemoval: true,
  allowDanglingHyphen: true,
};
/**
 * The form with "^" has no removal part, so "(?^-i)" is refused although `allowFlagRemoval` is on.
 */
const withReset: ModifierOptions = {
  flags: inlineModifiers.pcre2,
  allowFlagRemoval: true,
  allowReset: true,
};

// The last column joins the flags turned on, " -" and those turned off; undefined means no
// modifier was read. "(?i-m-s)" lists "m" as removed although only "s" was in force.
test.each([
  [anyHyphen, "(?i-m-s)", "i -ms"],
  [anyHyphen, "(?-)", " -"],
  [anyHyphen, "(?i-)", "i -"],
  [anyHyphen, "(?i", undefined],
  [anyHyphen, "(?iq)", undefined],
  [anyHyphen, "(?)", undefined],
  [{ ...anyHyphen, allowEmptyFlags: true }, "(?)", " -"],
  [danglingHyphen, "(?i-m:a)", "i -m"],
  [danglingHyphen, "(?i-:a)", "i -"],
  [danglingHyphen, "(?-:a)", undefined],
  [danglingHyphen, "(?i-m-s:a)", undefined],
  [{ flags: inlineModifiers.javascript }, "(?i-m:a)", undefined],
  [withReset, "(?^i)", "i -s"],
  [withReset, "(?^)", " -s"],
  [withReset, "(?^-i)", undefined],
  [withReset, "(?xx-aD:a)", "xx -aD"],
])("reads flags as %o says: %s", (options, pattern, expected) => {
  // Starting with "s" in force gives "(?^)" something to turn off.
  const token = tokenAt(parseModifiers(options, pattern, "s").tokens, 0);
  const change =
    "onFlags" in token && token.onFlags
      ? `${token.onFlags.join("")} -${token.offFlags?.join("")}`
      : undefined;
  expect(change).toBe(expected);
});

test("an inline modifier holds up to the end of its group, a modifier group's flags inside it", () => {
  const pattern = "a(?i)b|c(d(?s)e|(?-i:f)g)h";
  const { tokens } = parseModifiers({ ...withReset }, pattern);
  const flags = [..."abcdefgh"].map((character) =>
    tokenAt(tokens, pattern.indexOf(character)).stateData.flags.current.join(""),
  );
  // "c" keeps "i" across the "|", and "e" gains "s". "f" loses "i" inside its own group only, so
  // "g" has "is" again; the outer close then takes "s" away from "h".
  expect(flags).toEqual(["", "i", "i", "i", "is", "s", "is", "i"]);
});

test.each([
  ["(?ii:a)", "(?ii: FLAG_DUPLICATE_DEFINITION"],
  ["(?i-i:a)", "(?i-i: FLAG_DUPLICATE_DEFINITION"],
  ["(?i-m:a)", undefined],
])("a flag may have to be named once only: %s", (pattern, error) => {
  const options: ModifierOptions = {
    ...danglingHyphen,
    tokenFn: (context) => createModifierGroupToken(context, { allowDuplicates: false }),
  };
  expect(parseModifiers(options, pattern).errors[0]).toBe(error);
  // Duplicates are allowed by default, so the same patterns pass without the custom `tokenFn`.
  expect(parseModifiers(danglingHyphen, pattern).errors).toEqual([]);
});

test("Java's flag d leaves the line feed as the only line terminator of its group", () => {
  const tokenizers = [inlineModifierTokenizer({ flags: inlineModifiers.java }), ...groups];
  const { tokens } = parseWith({ tokenizers }, "((?d)a)b", { flavor: "java" });
  // Position 5 is "a", inside the group, and 7 is "b", behind it: the close must restore the line
  // terminators too. They are in escaped form, a backslash and a letter.
  const terminatorsAt = (start: number) => tokenAt(tokens, start).stateData.tables.lineTerminators;
  expect(terminatorsAt(5)).toEqual(["\\n"]);
  expect(terminatorsAt(7)).toContain("\\r\\n");
});

const missingParenthesis = ParserErrorCode.COMMENT_CLOSING_PARENTHESIS_MISSING;

// An undefined escape means a backslash, which stays in the comment's text; with null the first
// ")" ends the comment. In the last row the only ")" is hidden, so the close is missing.
test.each([
  ["(?#note)a", undefined, "note", undefined],
  ["(?#)", undefined, "", undefined],
  ["(?#a\\)b)", undefined, "a\\)b", undefined],
  ["(?#a\\)b)", null, "a\\", undefined],
  ["(?#abc", undefined, "abc", missingParenthesis],
  ["(?#a\\)", undefined, "a\\)", missingParenthesis],
])("reads the comment group %s with the escape %s", (pattern, escapeCharacter, comment, error) => {
  const grammar = { tokenizers: [commentGroupTokenizer({ escape: escapeCharacter }), ...groups] };
  const token = tokenAt(parseWith(grammar, pattern).tokens, 0);
  expect(token).toHaveProperty("comment", comment);
  expect(token.error).toBe(error);
});

// `includeTerminator` leaves the text unchanged, as the line end is eaten after the slot is read.
// An escape that ends the pattern is handed back, so "#a\" holds just "a".
test.each<[string, LineCommentOptions, string, string]>([
  ["#note\n+", {}, "note", "#"],
  ["#note\n+", { includeTerminator: true }, "note", "/"],
  ["#a\\\nb\nc", { escape: "\\" }, "a\\\nb", "/"],
  ["#a\\", { escape: "\\" }, "a", "/"],
  ["#a/b", { stopAtDelimiter: true }, "a", "/"],
  ["#a;b\n", { additionalTerminators: [";"] }, "a", "/"],
])("reads the line comment %j with %o", (pattern, options, comment, delimiter) => {
  const grammar = {
    tokenizers: [lineCommentTokenizer({ allowDelimiterHash: true, ...options }), ...groups],
  };
  const { tokens } = parseWith(grammar, pattern, { flags: "x", delimiter });
  expect(tokens[1]).toHaveProperty("comment", comment);
});

// Works because `createCommentToken` puts `prevLogical` back, so "+" still finds "a" behind two
// comments and the line feed that the second one leaves unread.
test("a quantifier behind a comment repeats what stands before it", () => {
  const grammar = { tokenizers: [lineCommentTokenizer(), commentGroupTokenizer(), ...groups] };
  const { tokens, errors } = parseWith(grammar, "a(?#b)#c\n+", { flags: "x" });
  expect(errors).toEqual([]);
  expect(tokenAt(tokens, 0).quantifier).toBe(tokens.at(-1));
});

test("# starts no comment without extended mode or as the delimiter", () => {
  const grammar = { tokenizers: [lineCommentTokenizer(), commentGroupTokenizer(), ...groups] };
  const typeOfHash = (options: object) => parseWith(grammar, "#a", options).tokens[1]?.type;
  expect(typeOfHash({ flags: "x" })).toBe("comment");
  expect(typeOfHash({ flags: "" })).toBe("text");
  expect(typeOfHash({ flags: "x", delimiter: "#" })).toBe("text");
});
