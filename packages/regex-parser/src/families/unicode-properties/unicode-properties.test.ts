/*
 * Checks how property escapes are read in each flavour's own syntax, from source text to the
 * finished token. Most cases go through a small grammar that holds the property tokenizer and two
 * fallbacks for escapes and plain text. The last two tests skip parsing and look at the flavour
 * configs themselves: one hands the listed names to the host's regex engine, the other checks the
 * lists of kinds and keys.
 */
import { expect, test } from "vitest";
import { ParserErrorCode as Code } from "../../frame/error-codes.ts";
import type { RegexFlavor } from "../../frame/flavors.ts";
import { createParserState } from "../../frame/state.ts";
import type { UnicodePropertyToken } from "../../frame/tokens.ts";
import { parseWith } from "../../test-parser.ts";
import { escapedLiteralTokenizer, plainTextTokenizer } from "../escapes/index.ts";
import {
  getUnicodePropertyConfig,
  listImplicitPropertyKinds,
  listKeyedPropertyPrefixes,
  unicodePropertyTokenizer,
} from "./index.ts";

type TokenizerOptions = Parameters<typeof unicodePropertyTokenizer>[0];

/**
 * A flavour that isn't listed gives undefined, and the tokenizer's defaults then allow the braced
 * form alone, as for Java, .NET and JavaScript.
 */
const flavorOptions: Partial<Record<RegexFlavor, TokenizerOptions>> = {
  pcre: { supportsBodyNegation: true, supportsShortSyntax: true },
  pcre2: { supportsBodyNegation: true, supportsShortSyntax: true },
  golang: { supportsShortSyntax: true },
  rust: { supportsShortSyntax: true },
  posix_ere: {
    supportsAsterisk: true,
    supportsShortSyntax: true,
    supportsUnicodeWhitespace: true,
  },
};

function parse(flavor: RegexFlavor, source: string, flags = "") {
  // The property tokenizer stands first because the first definition that takes the text wins, and
  // the escape tokenizer would accept "\p" as well.
  const grammar = {
    tokenizers: [
      unicodePropertyTokenizer(flavorOptions[flavor]),
      escapedLiteralTokenizer(),
      plainTextTokenizer(),
    ],
  };
  // The first token is the pattern's root, which has no text of its own.
  return parseWith(grammar, source, { flavor, flags }).tokens.slice(1);
}

test.each<[RegexFlavor, string, string, UnicodePropertyToken["kind"], string]>([
  ["pcre2", "", "\\p{Lu}", "category", "Lu"],
  ["pcre2", "", "\\pL", "category", "L"],
  ["pcre2", "", "\\p{ Script = Greek }", "script", "Greek"],
  ["pcre2", "", "\\p{scx:grek}", "script-extension", "grek"],
  ["pcre2", "", "\\p{bidi class=AL}", "bidi-class", "AL"],
  ["pcre2", "", "\\p{White_Space}", "binary", "White_Space"],
  ["pcre", "", "\\p{Old_Persian}", "script", "Old_Persian"],
  ["javascript", "u", "\\p{gc=Lu}", "category", "Lu"],
  ["javascript", "u", "\\p{Script_Extensions=Greek}", "script-extension", "Greek"],
  ["javascript", "v", "\\p{RGI_Emoji}", "binary", "RGI_Emoji"],
  ["java", "", "\\p{IsAlphabetic}", "binary", "Alphabetic"],
  ["java", "", "\\p{IsLatin}", "script", "Latin"],
  ["java", "", "\\p{javaLowerCase}", "binary", "javaLowerCase"],
  ["java", "", "\\p{InGreek}", "block", "Greek"],
  ["java", "", "\\p{InCombiningDiacriticalMarks}", "block", "CombiningDiacriticalMarks"],
  ["java", "", "\\p{block=Latin-1 Supplement}", "block", "Latin-1 Supplement"],
  ["dotnet", "", "\\p{IsBasicLatin}", "block", "IsBasicLatin"],
  ["dotnet", "", "\\p{IsLatin-1Supplement}", "block", "IsLatin-1Supplement"],
  ["golang", "", "\\p{Greek}", "script", "Greek"],
  ["rust", "u", "\\p{IsGreek}", "script", "Greek"],
  ["rust", "u", "\\p{Script_Extensions:Greek}", "script-extension", "Greek"],
  ["posix_ere", "", "\\p{L*}", "category", "L*"],
  ["posix_ere", "", "\\p{Letter Number}", "category", "Letter Number"],
])("%s with flags '%s' reads %s as %s %s", (flavor, flags, source, kind, name) => {
  const tokens = parse(flavor, source, flags);
  // The array has one entry, so the whole source must have become a single token.
  expect(tokens).toMatchObject([{ kind, name, negated: false, error: undefined }]);
});

// Several bodies here are valid elsewhere: "gc=Lu" works in JavaScript but not in PCRE2, and
// "RGI_Emoji" needs flag "v" in place of "u". The Rust row has a known name, so its error comes
// from the missing flag.
test.each<[RegexFlavor, string, string, Code]>([
  ["pcre2", "", "\\p", Code.UNICODE_PROPERTY_NAME_MISSING],
  ["pcre2", "", "\\p1", Code.UNICODE_PROPERTY_NAME_MISSING],
  ["java", "", "\\pL", Code.UNICODE_PROPERTY_NAME_MISSING],
  ["pcre2", "", "\\p{L", Code.UNICODE_PROPERTY_CLOSING_BRACE_MISSING],
  ["pcre2", "", "\\p{L(}", Code.UNICODE_PROPERTY_CLOSING_BRACE_MISSING],
  ["pcre2", "", "\\p{}", Code.UNICODE_PROPERTY_UNKNOWN],
  ["pcre2", "", "\\p{sc=}", Code.UNICODE_PROPERTY_UNKNOWN],
  ["pcre2", "", "\\p{gc=Lu}", Code.UNICODE_PROPERTY_UNKNOWN],
  ["javascript", "u", "\\p{RGI_Emoji}", Code.UNICODE_PROPERTY_UNKNOWN],
  ["javascript", "u", "\\p{greek}", Code.UNICODE_PROPERTY_UNKNOWN],
  ["golang", "", "\\p{Cn}", Code.UNICODE_PROPERTY_UNKNOWN],
  ["rust", "", "\\p{L}", Code.RUST_TOKEN_UNICODE_MODE_REQUIRED],
])("%s with flags '%s' refuses %s", (flavor, flags, source, error) => {
  // Only the first token counts, because a refused escape can leave text behind: "\p1" ends after
  // "\p", and the "1" becomes a token of its own.
  expect(parse(flavor, source, flags)[0]).toMatchObject({ type: "unicode-property", error });
});

// Two negations cancel out, so "\P{^Lu}" matches the same as "\p{Lu}".
test("a body's own negation turns that of the escape round", () => {
  const sources = ["\\p{Lu}", "\\P{Lu}", "\\p{^Lu}", "\\P{^Lu}"];
  const negated = sources.map((source) => parse("pcre2", source)[0]);
  expect(negated).toMatchObject([
    { negated: false },
    { negated: true },
    { negated: true },
    { negated: false },
  ]);
});

test("a property of strings taints what holds it", () => {
  const [emoji] = parse("javascript", "\\p{RGI_Emoji}", "v");
  expect(emoji).toMatchObject({ matchesStrings: true });
  expect([...(emoji?.taint ?? [])]).toEqual(["string-member"]);
});

test("JavaScript reads properties in its Unicode modes only", () => {
  // Without a flag the definition's preflight fails, and the source falls apart into "\p", "{",
  // "L" and "}". The empty objects check nothing but the number of tokens.
  expect(parse("javascript", "\\p{L}")).toMatchObject([{ string: "\\p" }, {}, {}, {}]);
});

// An older host lacks the newest scripts.
test.skipIf(Number.parseFloat(process.versions.unicode ?? "0") < 17)(
  "JavaScript's own engine takes every name",
  () => {
    const { properties, stringProperties } = getUnicodePropertyConfig(
      createParserState("regex", { flavor: "javascript", flags: "v" }),
    );
    // JavaScript accepts a category or a binary property by its bare name, but a script needs a
    // key, hence the "scx=" prefix.
    const bodies = [
      ...(properties.category?.values ?? []),
      ...(properties.binary?.values ?? []),
      ...(properties.script?.values ?? []).map((name) => `scx=${name}`),
      ...(stringProperties?.values ?? []),
    ];
    // A missing list counts as empty above, so without this line the loop could pass with nothing
    // to test.
    expect(bodies.length).toBeGreaterThan(500);
    // The constructor throws a SyntaxError for a name that the engine doesn't know, and that fails
    // the test.
    for (const body of bodies) new RegExp(`\\p{${body}}`, "v");
  },
);

test("the editor learns which names and keys fit", () => {
  const config = getUnicodePropertyConfig(
    createParserState("regex", { flavor: "pcre2", flags: "" }),
  );
  // The order is part of the expectation, here and in the list below. Each key appears once with
  // "=" and once with ":", and there is none for categories, which fits the refusal of "\p{gc=Lu}"
  // above.
  expect(listImplicitPropertyKinds(config)).toEqual(["category", "binary", "script"]);
  expect(listKeyedPropertyPrefixes(config)).toEqual([
    "Script=",
    "Script:",
    "Script_Extensions=",
    "Script_Extensions:",
    "Bidi_Class=",
    "Bidi_Class:",
  ]);
});
