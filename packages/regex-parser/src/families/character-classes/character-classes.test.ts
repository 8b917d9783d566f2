/*
 * Tests the tokenizers for brackets, ranges, class operators and POSIX classes in small grammars
 * put together per case. Each source is parsed in full, so errors found after the pass are
 * included. Most tables compare a flat list of token texts and error codes, while other tests look
 * at the links between tokens, such as a bracket's partner or a range's ends.
 */
import { describe, expect, test } from "vitest";
import { classDisallowedEscapes, shorthands } from "../../frame/character-tables.ts";
import { ParserErrorCode as Code } from "../../frame/error-codes.ts";
import type { ParserOptions } from "../../frame/state.ts";
import type { TokenizerDefinition } from "../../frame/templates.ts";
import type { ClassOperator, Token } from "../../frame/tokens.ts";
import { parseWith } from "../../test-parser.ts";
import {
  escapedLiteralTokenizer,
  plainTextTokenizer,
  quotedLiteralTokenizer,
} from "../escapes/index.ts";
import { shorthandClassTokenizer } from "../meta-tokens.ts";
import { quantifierTokenizer } from "../quantifiers.ts";
import {
  characterRangeTokenizer,
  charClassCloseTokenizer,
  charClassDisallowedEscapeTokenizer,
  charClassOpenTokenizer,
  charClassSubtractionTokenizer,
  createCharacterRangeToken,
  createCharClassModifierToken,
  dotnetCharClassOpenTokenizer,
  isTextLike,
  posixClassTokenizer,
} from "./index.ts";

const textRanges = characterRangeTokenizer({ rangeMatchingBehavior: "only-text" });
const anyRanges = characterRangeTokenizer({ rangeMatchingBehavior: "any" });
const flat = [charClassOpenTokenizer(), charClassCloseTokenizer()];
/**
 * With nesting, "[" opens a class anywhere; in the flat pair it is plain text inside a class.
 */
const nested = [charClassOpenTokenizer({ supportsNestedClasses: true }), charClassCloseTokenizer()];

function parse(
  tokenizers: readonly TokenizerDefinition[],
  source: string,
  options?: Partial<ParserOptions>,
): Token[] {
  // Order matters: the tokenizers under test come first, so they get a piece of text before the
  // general ones, and plain text comes last to take what is left.
  const grammar = {
    tokenizers: [
      ...tokenizers,
      shorthandClassTokenizer({ letters: shorthands.generic }),
      quotedLiteralTokenizer(),
      quantifierTokenizer(),
      escapedLiteralTokenizer(),
      plainTextTokenizer(),
    ],
  };
  // The first token stands for the whole pattern and is dropped, so index 0 is the first token of
  // the source.
  return parseWith(grammar, source, options).tokens.slice(1);
}

/** Text tokens as they are written, others with their type, and with their errors. */
function show(tokens: readonly Token[]): (string | number)[] {
  // An error code directly follows the token that carries it, so the expected lists fix its place
  // as well.
  return tokens.flatMap(({ type, string, error }) => {
    const name = type === "text" ? string : `${type} ${string}`;
    return error ? [name, error] : [name];
  });
}

/** A bracket's other bracket and its quantifier. */
function partnersOf(token: Token | undefined): (Token | undefined)[] {
  if (token?.type !== "char-class") throw new Error("No bracket");
  // An opener has only closeClass and a closing bracket only openClass, so whichever is set is the
  // partner. An unclosed class gives undefined.
  return [token.closeClass ?? token.openClass, token.quantifier];
}

describe("brackets", () => {
  test("a class holds its members and matches one character", () => {
    const [opener, a, closer, plus] = parse(flat, "[^a]+");
    // The quantifier stands behind "]" but counts for the opener, which carries the length of the
    // class: 1 to infinity here.
    expect(opener).toMatchObject({
      negated: true,
      minMatchLength: 1,
      maxMatchLength: Number.POSITIVE_INFINITY,
    });
    // A member adds no length of its own, because the class as a whole matches the one character.
    expect(a).toMatchObject({ matchLength: 0, quantifiable: false });
    expect(a?.parent).toBe(opener);
    expect(partnersOf(opener)).toEqual([closer, plus]);
    expect(partnersOf(closer)).toEqual([opener, plus]);
  });

  // A "]" directly behind "[" or "[^" is text, which is why "[]" stays unclosed. In "[[a]]" the
  // flat grammar reads the inner "[" as text, so the first "]" ends the class and the second falls
  // outside it.
  test.each<[string, (string | number)[]]>([
    ["[]a]b", ["char-class [", "]", "a", "char-class ]", "b"]],
    ["[^]a]", ["char-class [^", "]", "a", "char-class ]"]],
    ["[[a]]", ["char-class [", "[", "a", "char-class ]", "]"]],
    ["[a)", ["char-class [", Code.CHAR_CLASS_CLOSING_BRACKET_MISSING, "a", ")"]],
    ["[]", ["char-class [", Code.CHAR_CLASS_CLOSING_BRACKET_MISSING, "]"]],
  ])("%s", (source, expected) => {
    expect(show(parse(flat, source))).toEqual(expected);
  });

  test("an inner class and its closing bracket are members of the outer one", () => {
    const [outer, a, inner, b, innerEnd, outerEnd] = parse(nested, "[a[b]]");
    // The inner opener is built before it goes on the parent stack, and its "]" after it has come
    // off, so both belong to the outer class.
    expect([a, inner, innerEnd].every((token) => token?.parent === outer)).toBe(true);
    expect(b?.parent).toBe(inner);
    expect(inner?.matchLength).toBe(0);
    expect(partnersOf(inner)).toEqual([innerEnd, undefined]);
    expect(partnersOf(outer)).toEqual([outerEnd, undefined]);
  });

  test("the 251st open class is one too many", () => {
    const tokens = parse(nested, `${"[".repeat(251)}a${"]".repeat(251)}`);
    // The depth is compared before it is raised: the 251st opener finds 250 classes open and is
    // refused. It has index 250, and the classes around and inside it stay free of errors.
    expect(tokens.filter(({ error }) => error)).toEqual([tokens[250]]);
    expect(tokens[250]?.error).toBe(Code.CHAR_CLASS_NESTING_TOO_DEEP);
  });

  test("an escape that the flavour refuses in a class is an error there only", () => {
    const tokenizer = charClassDisallowedEscapeTokenizer(classDisallowedEscapes.java);
    // The first \R is outside a class, so the refusing tokenizer passes it on and it ends up as
    // text. \. is not in the table and stays text inside the class too.
    expect(show(parse([tokenizer, ...flat], "\\R[\\R\\.]"))).toEqual([
      "\\R",
      "char-class [",
      "error-token \\R",
      Code.CHAR_CLASS_TOKEN_NOT_ALLOWED,
      "\\.",
      "char-class ]",
    ]);
  });
});

describe("ranges", () => {
  test("join the characters at their ends", () => {
    const [, a, range, z] = parse([textRanges, ...flat], "[a-z]");
    expect(range).toMatchObject({ type: "character-range", leftToken: a, rightToken: z });
    expect(a).toMatchObject({ partOfRange: true, rangeToken: range });
    expect(z).toMatchObject({ partOfRange: true, rangeToken: range });
  });

  const invalid = Code.CHAR_CLASS_RANGE_ENDPOINT_INVALID;
  const outOfOrder = Code.CHAR_CLASS_RANGE_OUT_OF_ORDER;
  const parsed = characterRangeTokenizer({
    rangeMatchingBehavior: "any",
    impossibleRangeBehavior: "parse",
  });
  // Differs from the one above only in its token function, which reports an impossible range
  // instead of letting the hyphen be text.
  const refused = characterRangeTokenizer({
    rangeMatchingBehavior: "any",
    impossibleRangeBehavior: "parse",
    tokenFn: (context) =>
      createCharacterRangeToken(context, {
        allowsMissingCharCode: () => false,
        isValidEndpoint: isTextLike,
        impossibleRangeBehavior: "error",
      }),
  });
  // Ends are compared by character code: "z-a" is 122 to 97, and in "a--b" the second hyphen, 45,
  // is the right end of a range from 97. A quoted literal gives its nearest character, so \Qaz\E-b
  // runs from z to b, and a-\Qbz\E from a to b. The only-text setting looks at the left side: \d
  // before a hyphen makes it text, but \d behind one is still an invalid end.
  test.each<[string, TokenizerDefinition, (string | number)[]]>([
    ["z-a", textRanges, ["z", "character-range -", outOfOrder, "a"]],
    ["a-", textRanges, ["a", "-"]],
    ["-a", textRanges, ["-", "a"]],
    ["a-c-e", textRanges, ["a", "character-range -", "c", "-", "e"]],
    ["a-c-e", parsed, ["a", "character-range -", "c", "-", "e"]],
    ["a-c-e", refused, ["a", "character-range -", "c", "character-range -", invalid, "e"]],
    ["a--b", textRanges, ["a", "character-range -", outOfOrder, "-", "b"]],
    ["\\d-z", textRanges, ["meta \\d", "-", "z"]],
    ["\\d-z", anyRanges, ["meta \\d", "character-range -", invalid, "z"]],
    ["a-\\d", textRanges, ["a", "character-range -", invalid, "meta \\d"]],
    ["\\Qaz\\E-b", textRanges, ["\\Qaz\\E", "character-range -", outOfOrder, "b"]],
    ["a-\\Qbz\\E", textRanges, ["a", "character-range -", "\\Qbz\\E"]],
  ])("[%s]", (members, tokenizer, expected) => {
    // The brackets are cut off at both ends, so the lists hold only the members.
    const tokens = parse([tokenizer, ...flat], `[${members}]`);
    expect(show(tokens.slice(1, -1))).toEqual(expected);
  });

  test("a hyphen is poorly placed between two characters, not beside a bracket", () => {
    const hyphens = (source: string) =>
      parse([parsed, ...nested], source).filter(({ string }) => string === "-");
    expect(hyphens("[a-]")).toMatchObject([{ kind: "plain", charCode: 45, isPoorlyPlaced: false }]);
    expect(hyphens("[a-[b]]")).toMatchObject([{ isPoorlyPlaced: false }]);
    // The first hyphen found is the range token itself, on which the empty object makes no demand.
    expect(hyphens("[a-c-e]")).toMatchObject([{}, { isPoorlyPlaced: true }]);
  });

  // Without "u" the emoji is two code units, so the range could end at its first half only.
  // JavaScript without "u" really works on code units, and with "u" the emoji is one character;
  // neither leaves a doubt.
  test("half a surrogate pair is no clear end unless the flavour reads code units", () => {
    const errorOf = (options: Partial<ParserOptions>) =>
      parse([textRanges, ...flat], "[a-😀]", options)[2]?.error;
    expect(errorOf({})).toBe(Code.CHAR_CLASS_RANGE_SURROGATE_AMBIGUOUS);
    expect(errorOf({ flags: "u" })).toBeUndefined();
    expect(errorOf({ flavor: "javascript" })).toBeUndefined();
  });

  test("the first character of a split quoted literal ends a range", () => {
    // One more token lies between the range and "b", so the right end is not simply the next token
    // in the list.
    const [, , range, , b] = parse([textRanges, ...flat], "[a-\\Qbc\\E]", {
      decomposeQuotedLiterals: true,
    });
    expect(range).toMatchObject({ type: "character-range", rightToken: b });
    expect(b).toMatchObject({ string: "b" });
  });
});

describe("operators", () => {
  function operatorTokenizer(kind: ClassOperator, text: string): TokenizerDefinition {
    return {
      syntax: [],
      // Outside a class the same characters must stay ordinary text.
      preflight: (state) => state.context.charClassDepth > 0,
      tokenizer: (scanner) =>
        scanner.matchString(text)
          ? {
              syntax: undefined,
              isComplete: true,
              createToken: (context) => createCharClassModifierToken(kind, context),
            }
          : undefined,
    };
  }
  const tokenizers = [operatorTokenizer("intersection", "&&"), ...nested];

  // An operator needs an operand on both sides. In "[a&&&&b]" each of the two has the other as a
  // neighbour, so both are misplaced.
  test.each([
    ["[a&&b]", 0],
    ["[a&&[b]]", 0],
    ["[&&b]", 1],
    ["[a&&]", 1],
    ["[a&&&&b]", 2],
  ])("%s has %i misplaced operators", (source, count) => {
    const errors = parse(tokenizers, source).flatMap(({ error }) => error ?? []);
    // The whole list is compared, so an error of another kind would fail the case too.
    expect(errors).toEqual(Array(count).fill(Code.CHAR_CLASS_INTERSECTION_MISPLACED));
  });

  test("a class knows its operators", () => {
    const [opener] = parse(tokenizers, "[a&&b]");
    expect(opener).toMatchObject({ classModifiers: new Set(["intersection"]) });
  });

  test("a split quoted literal is an operand", () => {
    // The literal is split into parts here, and what follows "&&" must still count as its right
    // operand.
    const tokens = parse(tokenizers, "[a&&\\Qb\\E]", { decomposeQuotedLiterals: true });
    expect(tokens.filter(({ error }) => error)).toEqual([]);
  });

  // A subtraction needs something before it to take away from, and the subtracted class must be
  // the last item: the "x" behind it makes the operator misplaced.
  test.each([
    ["[a-z-[aeiou]]", undefined],
    ["[a-z-[aeiou]x]", Code.CHAR_CLASS_SUBTRACTION_MISPLACED],
    ["[-[a]]", Code.CHAR_CLASS_SUBTRACTION_MISPLACED],
  ])(".NET subtraction in %s", (source, error) => {
    // Subtraction comes before ranges, so that a hyphen in front of "[" is not first tried as a
    // range. The opener tokenizer accepts an inner "[" only right after that operator.
    const tokens = parse(
      [
        dotnetCharClassOpenTokenizer(),
        charClassCloseTokenizer(),
        charClassSubtractionTokenizer(),
        textRanges,
      ],
      source,
      { flavor: "dotnet" },
    );
    const operator = tokens.find(({ type }) => type === "char-class-modifier");
    expect(operator).toMatchObject({ kind: "subtraction", error });
    // Four brackets mean two classes: the inner one is opened and closed even where the operator
    // is misplaced.
    expect(tokens.filter(({ type }) => type === "char-class")).toHaveLength(4);
  });
});

describe("POSIX classes", () => {
  const scanning = posixClassTokenizer({ outsideCharClassBehavior: "scan" });
  const known = posixClassTokenizer({ nameValidationBehavior: "require-known-class" });

  // An element cut off by the end of the text is still a POSIX class, with an error, but in
  // "[[:a]" the bare "]" makes it plain text. When a known name is required, "[:x:]" falls apart
  // into characters, so its "]" closes the outer class and the last one is text. A valid element
  // may still begin within such a failed one.
  test.each<[string, TokenizerDefinition, (string | number)[]]>([
    ["[[:alpha:]]", scanning, ["char-class [", "posix-class [:alpha:]", "char-class ]"]],
    [
      "[[:foo:]]",
      scanning,
      ["char-class [", "posix-class [:foo:]", Code.POSIX_CLASS_UNKNOWN, "char-class ]"],
    ],
    [
      "[[:<:]]",
      scanning,
      [
        "char-class [",
        "posix-class [:<:]",
        Code.POSIX_WORD_BOUNDARY_CONTENT_INVALID,
        "char-class ]",
      ],
    ],
    ["[:alpha:]", scanning, ["posix-class [:alpha:]", Code.POSIX_CLASS_OUTSIDE_CHAR_CLASS]],
    [
      "[[:alpha",
      scanning,
      [
        "char-class [",
        Code.CHAR_CLASS_CLOSING_BRACKET_MISSING,
        "posix-class [:alpha",
        Code.POSIX_CHAR_CLASS_ELEMENT_CLOSING_DELIMITER_MISSING,
      ],
    ],
    ["[[:a]", scanning, ["char-class [", "[", ":", "a", "char-class ]"]],
    ["[[:x:]]", known, ["char-class [", "[", ":", "x", ":", "char-class ]", "]"]],
    [
      "[[:x[:digit:]]",
      known,
      ["char-class [", "[", ":", "x", "posix-class [:digit:]", "char-class ]"],
    ],
  ])("%s", (source, tokenizer, expected) => {
    expect(show(parse([tokenizer, ...flat], source))).toEqual(expected);
  });

  test("hold the facts of their name", () => {
    // Index 1 is the POSIX class, right behind the opening bracket.
    const factsOf = (source: string, flags: string) =>
      parse([scanning, ...flat], source, { flags })[1];
    // The "^" is recorded as negation only, so the name is the bare "alpha".
    expect(factsOf("[[:^alpha:]]", "u")).toMatchObject({
      posixClass: "alpha",
      negated: true,
      matchesUnicode: true,
    });
    expect(factsOf("[[:alpha:]]", "")).toMatchObject({ negated: false, matchesUnicode: false });
  });
});
