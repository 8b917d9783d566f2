/*
 * Pins the exact wording of the errors that patterns get in various flavours. A helper parses each
 * pattern without flags, keeps what listOwnErrors returns and puts the token's text before its
 * explanation. The table holds patterns with a single error, and the tests after it cover how many
 * errors a fault gives and how delimiters are escaped. JavaScript's modifier groups are switched
 * on before any test, so the results do not depend on the Node that runs them.
 */
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { beforeAll, expect, test } from "vitest";
import { setJavaScriptFeatureFlags } from "../../engines/flavor-registry.ts";
import { explanationContentToText } from "../content/content-to-text.ts";
import { listOwnErrors } from "./own-errors.ts";
import { explainTokenError } from "./token-errors.ts";

// As in today's browsers, whatever this Node has.
beforeAll(() => setJavaScriptFeatureFlags({ modifierGroups: true }));

function listErrors(regex: string, flavor: RegexFlavor, delimiter?: string): string[] {
  // Without a delimiter the spread adds no key at all, which leaves the choice to the parser.
  const { tokens } = parseRegex(regex, { flavor, flags: "", ...(delimiter && { delimiter }) });
  return listOwnErrors(tokens).map(
    ([token, error]) =>
      `${token.string}: ${explanationContentToText(explainTokenError(token, error))}`,
  );
}

// The message begins with the faulty token alone, not with the whole pattern. In "(?<first-name>a"
// the token ends before the hyphen, and the rest runs up to ">", so the hyphen gets the blame. In
// "(?<name (a)>" a parenthesis comes before any ">", so the blank is not blamed and the missing
// delimiter is reported.
test.each<[flavor: RegexFlavor, regex: string, message: string]>([
  ["golang", "(a)\\1", "\\1: Not available in Golang: Numeric Backreference"],
  ["golang", "(?P<q>a)(?P=q)", "?: Not available in Golang: Named Backreference"],
  ["golang", "(?x)a", "?: Not available in Golang: Extended: ignores white space and comments"],
  ["rust", "(?=a)b", "?: Not available in Rust: Positive Lookahead"],
  ["rust", "(?<!a)b", "(?<: Not available in Rust: Negative Lookbehind"],
  ["rust", "(?|a|b)", "?: Not available in Rust: Branch Reset Group"],
  ["posix_ere", "(?:a)", "?: Not available in POSIX ERE: Non-Capturing Group"],
  ["posix_ere", "a+?", "?: Not available in POSIX ERE: Lazy quantifier"],
  ["javascript", "(?>a)", "?: Not available in JavaScript: Atomic Group"],
  ["javascript", "a{2}+", "+: Not available in JavaScript: Possessive quantifier"],
  ["javascript", "(?s)a", "?: JavaScript writes (?s) as (?s:...)"],
  ["java", "(?P<n>a)", "?: Java writes (?P<n> as (?<n>"],
  ["python", "(?<n>a)", "?: Python writes (?<n> as (?P<n>"],
  ["java", "(a)b\\g-1", "\\g: Java writes \\g-1 as \\1"],
  ["python", "\\p{L}", "\\p: Not available in Python: Unicode Property"],
  // What is no syntax anywhere stays what it is.
  ["golang", "(?~a)", "?: Quantifier cannot follow an opening parenthesis"],
  ["java", "a+++", "+: Preceding token cannot be quantified"],
  ["javascript", "(?<>a)", "(?<>: Group is missing its name"],
  ["pcre2", "(?:+49|0)", "+: Quantifier cannot follow an opening parenthesis"],
  ["python", "(?<\\$)a", "?: Quantifier cannot follow an opening parenthesis"],
  ["javascript", "(?<n>+a)", "+: Quantifier cannot follow an opening parenthesis"],
  ["pcre2", "(?<first-name>a", '(?<first: Group names cannot contain "-"'],
  ["python", "(?P<first name>a", '(?P<first: Group names cannot contain " "'],
  ["pcre2", "(?<이름>a", '(?<: Group names with "이" need the flag u'],
  ["pcre2", "(?<größe>a", '(?<gr: Group names with "ö" need the flag u'],
  ["java", "(?<name (a)>", "(?<name: Group name is missing its closing delimiter"],
])("in %s, /%s/ has the error %s", (flavor, regex, message) => {
  // Comparing the whole list also fails when a pattern gets a second error.
  expect(listErrors(regex, flavor)).toEqual([message]);
});

test("one fault is one error", () => {
  // The quantifier behind the faulty group must not add an error of its own.
  expect(listErrors("(?<a>x)(?<a>y)+", "pcre2")).toEqual(["(?<a>: Group name is already defined"]);
  expect(listErrors("(?<=a)(b))", "rust")).toEqual([
    "(?<: Not available in Rust: Positive Lookbehind",
    "): Closing parenthesis is unmatched",
  ]);
  // Two unescaped slashes are two faults, even where one of them ends a range in a class.
  const delimiter = "/: Delimiter must be escaped with \\ — Write \\/ here";
  expect(listErrors("(?<=/)[!-/]", "pcre2")).toEqual([delimiter, delimiter]);
  // Only the count matters here; the wording is left open.
  expect(listErrors("a(?", "pcre2")).toHaveLength(1);
  expect(listErrors("(?<=^|,)+", "python")).toHaveLength(1);
  expect(listErrors("(?<=?a)", "pcre2")).toEqual([
    "?: Quantifier cannot follow an opening parenthesis",
  ]);
});

test("who is told to escape a delimiter can do so", () => {
  expect(listErrors('a"b', "dotnet", '"')).toEqual([
    '": Delimiter must be escaped with "" — Write "" here',
  ]);
  // A backslash does not escape this delimiter, so the advice is still to double it, and the
  // reported token includes the backslash.
  expect(listErrors('\\"', "dotnet", '"')).toEqual([
    '\\": Delimiter must be escaped with "" — Write "" here',
  ]);
  // For three quotes the message names the conflict and offers no spelling.
  expect(listErrors('a"""b', "dotnet", '"""')).toEqual([
    '""": Token conflicts with the selected delimiter',
  ]);
});
