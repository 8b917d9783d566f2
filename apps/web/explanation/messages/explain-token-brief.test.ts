/*
 * Pins the short wording of single tokens, and checks that no token or pattern of the comparison
 * lists breaks the explanations. The two tables parse a pattern or a replacement, pick one token
 * by its text and compare title and content joined as plain text. The last test has no expected
 * wordings: it runs every listed pattern of a flavour under five flag settings and asks only that
 * explaining works and yields some text.
 */
import {
  type ParserOptions,
  parseRegex,
  parseSubstitution,
  type RegexFlavor,
  type Token,
} from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { patternsByFlavor } from "../../../../packages/regex-parser/src/engine-comparison/patterns.ts";
import { explanationContentToText } from "../content/content-to-text.ts";
import { explainPattern } from "../pattern/explain-pattern.ts";
import { explanationToText } from "../pattern/explanation-text.ts";
import { explainTokenBrief } from "./explain-token-brief.ts";

/**
 * Finds the last token whose text is exactly the given one and joins its title and content with "
 * · ". Null comes back both for a token without a brief and for a text that no token has, so the
 * text in a row must match a token exactly.
 */
function readBrief(tokens: readonly Token[], text: string): string | null {
  const token = tokens.findLast(({ string }) => string === text);
  const brief = token && explainTokenBrief(token);
  return brief ? explanationContentToText([brief.title, " · ", brief.content]) : null;
}

// Several rows ask about a token that is explained through another one: the ")" of "(?>a)" gets
// the words of the atomic group, the "z" of "[a-z]" those of the whole range, and the ")" of a
// lookbehind in Rust the error of its opening. The row with a space under the flag x expects null,
// because the space does nothing there.
test.each<[flavor: RegexFlavor, flags: string, regex: string, text: string, brief: string | null]>([
  ["pcre2", "", "a{2}+", "{2}+", "Quantifier · repeats the previous token exactly 2 times"],
  [
    "pcre2",
    "",
    "(?>a)",
    ")",
    "Atomic Group · Prevents the engine from backtracking into the group after it has matched",
  ],
  [
    "pcre2",
    "",
    "[^ab]*",
    "*",
    "Quantifier · matches any number of characters outside this character class",
  ],
  [
    "pcre2",
    "i",
    "[a-z]",
    "z",
    'Range · one character from "a" (97₍10₎) to "z" (122₍10₎) (case insensitive)',
  ],
  ["pcre2", "x", "a b", " ", null],
  [
    "pcre2",
    "",
    "(a(?i)b)",
    "(?i)",
    "Modifier · applies the following effective flags to the remainder of the group: i",
  ],
  [
    "pcre2",
    "gi",
    "(?-i)a",
    "(?-i)",
    "Modifier · switches all flags off for the remainder of the pattern",
  ],
  ["pcre2", "", "(?<n>a)\\1", "\\1", "Numeric Backreference · the text saved by group n"],
  [
    "pcre2",
    "",
    "(?a)b",
    "(?a)",
    "Modifier · applies the following effective flags to the remainder of the pattern: aD aS aW aP aT",
  ],
  [
    "pcre2",
    "",
    "(?=a)*b",
    "(?=",
    "Positive Lookahead · Requires nothing, because it may be repeated zero times",
  ],
  ["pcre2", "", "a)", ")", "Error · Closing parenthesis is unmatched"],
  ["pcre2", "", "[!-/]", "-", "Error · Delimiter must be escaped with \\ — Write \\/ here"],
  ["rust", "", "(?<=a)b", ")", "Error · Not available in Rust: Positive Lookbehind"],
  [
    "pcre2",
    "",
    "(?(1)a|b)(c)",
    "|",
    "Alternative · separates the matching and fallback branches of the conditional",
  ],
  ["javascript", "", "a$", "$", "End of string · end of string"],
  ["python", "", "a$", "$", "End of string · end of string, or before its final line terminator"],
  ["golang", "", "\\s", "\\s", "Any whitespace character · any whitespace character"],
  ["java", "", "\\p{Lower}", "\\p{Lower}", "Unicode Property · a lowercase letter [a-z]"],
  [
    "java",
    "U",
    "\\p{IsAlphabetic}",
    "\\p{IsAlphabetic}",
    "Unicode Property · characters for which the Alphabetic binary property is true",
  ],
  [
    "javascript",
    "iu",
    "\\P{Lu}",
    "\\P{Lu}",
    "Unicode Property · characters not matched by \\p{Lu} (case insensitive)",
  ],
  [
    "posix_ere",
    "",
    "a|ab",
    "|",
    "Alternative · separates alternative branches, of which the longest match is taken",
  ],
  ["posix_ere", "", "\\p{L}", "\\p{L}", "Unicode Property · a Unicode lowercase letter"],
])("in %s with the flags %j, /%s/ has at %j: %s", (flavor, flags, regex, text, brief) => {
  expect(readBrief(parseRegex(regex, { flavor, flags }).tokens, text)).toBe(brief);
});

// Here the flavour comes last and may be left out, in which case the row runs as pcre2.
test.each<[replacement: string, text: string, brief: string, flavor?: RegexFlavor]>([
  ["a", "a", 'Text · inserts "a" (97₍10₎)'],
  ["$0", "$0", "Complete Match Contents · inserts the matched substring"],
  [
    // biome-ignore lint/suspicious/noTemplateCurlyInString: that is how a replacement asks for a group
    "${1:+a:b}",
    ":",
    "Alternative · separates the matching and fallback branches of the conditional",
  ],
  [
    "\\Ua",
    "\\U",
    "Upper Case · Converts all subsequent replacement text to uppercase until \\E is encountered",
  ],
  [
    "$+",
    "$+",
    "Highest Captured Group · inserts the text from the highest-numbered capturing group",
    "dotnet",
  ],
  [
    "$^N",
    "$^N",
    "Last Participating Capture · inserts the text from the capturing group that was closed last",
    "posix_ere",
  ],
])("in the replacement %s, %s is: %s", (replacement, text, brief, flavor = "pcre2") => {
  const { tokens } = parseSubstitution(replacement, { flavor, flags: "" });
  expect(readBrief(tokens, text)).toBe(brief);
});

const flavors = Object.keys(patternsByFlavor) as RegexFlavor[];

// Runs once per flavour, so a failure names the flavour but not the pattern.
test.each(flavors)("every token and every pattern of %s has its words", (flavor) => {
  // The same five flag strings serve every flavour, whether or not it has those flags, hence the
  // "sanitize" option below.
  const explained = ["", "x", "u", "v", "i"].flatMap((flags) => {
    const options: ParserOptions = { flavor, flags, invalidFlagsBehavior: "sanitize" };
    return patternsByFlavor[flavor].filter((pattern) => {
      for (const token of parseRegex(pattern, options).tokens) {
        // The text is thrown away on purpose: this line can fail the test only by throwing. A
        // token without a brief passes undefined.
        explanationContentToText(explainTokenBrief(token)?.content);
      }
      return explanationToText(explainPattern(pattern, options), { verbose: true }) !== "";
    });
  });
  // A pattern with an empty explanation is filtered out and lowers the count. With 200 patterns
  // the five settings must leave 1000 entries, so the factor has to change along with the list of
  // flags.
  expect(explained).toHaveLength(5 * patternsByFlavor[flavor].length);
});
