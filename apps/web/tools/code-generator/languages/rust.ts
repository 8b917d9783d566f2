/*
 * Writes a Rust program and a set of test functions for the regex crate. Both put the flags into
 * the pattern text with prefixInlineFlags, because Regex::new takes nothing but the pattern. The
 * program replaces or walks over the captures, and the tests narrow their result step by step from
 * an optional match to a plain text. Which assertion fits depends on how far that has gone, so
 * testWords and generateTests have to change together.
 */
import type {
  CodeLanguage,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { prefixInlineFlags } from "../writing/flags.ts";
import { quoteBraced } from "../writing/quote-text.ts";
import { doubleDollars, readsWithoutEscapes } from "../writing/replacement-syntax.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { when, writeCode } from "../writing/write-code.ts";

const quote = (text: string) => quoteBraced(text);

function generateProgram({ isGlobal, isSubstituting, testStrings, ...input }: ProgramInput) {
  // The number of texts is part of the array's type, so three of them give [(&str, &str); 3], and
  // a wrong number would not compile. One match and many share a loop, which .take(1) cuts short.
  // enumerate comes before skip(1), so the first group keeps the number 1. flatten drops the
  // groups without names. Group 0 takes part in every match, so its unwrap does not fail.
  return writeCode(
    [
      "// Create a project: cargo new regex-example && cd regex-example",
      "// Add the dependency: cargo add regex",
      "// Save as src/main.rs and run: cargo run",
      "use regex::Regex;",
      "",
      "fn main() {",
      [
        `let regex = Regex::new(${quote(prefixInlineFlags("rust", input))}).unwrap();`,
        `let test_strings: [(&str, &str); ${testStrings.length}] = [`,
        testStrings.map(({ name, value }) => `(${quote(name)}, ${quote(value)}),`),
        "];",
        isSubstituting && `let substitution = ${quote(input.substString)};`,
        "",
        "for (name, input) in test_strings {",
        [
          'println!("Input: {}", name);',
          "",
          ...when(
            isSubstituting,
            `let result = regex.${isGlobal ? "replace_all" : "replace"}(input, substitution);`,
            "",
            "// Process the substitution result here.",
            'println!("Result: {}", result);',
          ),
          ...when(
            !isSubstituting,
            "let mut match_count = 0;",
            "",
            `for captures in regex.captures_iter(input)${isGlobal ? "" : ".take(1)"} {`,
            [
              "match_count += 1;",
              "let matched = captures.get(0).unwrap();",
              "",
              "// Process this match here. captures.get(0) is the full match; get(1), ... are captures.",
              'println!("Match {}: {}", match_count, matched.as_str());',
              'println!("  Range: {}-{} (bytes)", matched.start(), matched.end());',
              "",
              "for (group, capture) in captures.iter().enumerate().skip(1) {",
              [
                'let value = capture.map_or("<unmatched>", |matched| matched.as_str());',
                'println!("  Group {}: {}", group, value);',
              ],
              "}",
              "",
              "for group in regex.capture_names().flatten() {",
              [
                'let value = captures.name(group).map_or("<unmatched>", |matched| matched.as_str());',
                'println!("  Group {}: {}", group, value);',
              ],
              "}",
            ],
            "}",
            "",
            'if match_count == 0 { println!("No matches."); }',
          ),
        ],
        "}",
      ],
      "}",
    ],
    2,
  );
}

/**
 * The name is passed as an argument for "{}" and not as the message itself, because Rust would
 * read braces in the message as placeholders.
 */
const testWords: TestWords = {
  quote,
  DOES_MATCH: (_, name) => `assert!(captures.is_some(), "{}", ${name});`,
  DOES_NOT_MATCH: (_, name) => `assert!(captures.is_none(), "{}", ${name});`,
  // Here actual is still an Option, while the assertions below need the text inside it.
  // generateTests unwraps it only for tests that compare.
  IS_NULL: (_, name) => `assert!(actual.is_none(), "{}", ${name});`,
  EQUALS: (expected, name) => `assert_eq!(actual, ${expected}, "{}", ${name});`,
  CONTAINS: (expected, name) => `assert!(actual.contains(${expected}), "{}", ${name});`,
  STARTS_WITH: (expected, name) => `assert!(actual.starts_with(${expected}), "{}", ${name});`,
  ENDS_WITH: (expected, name) => `assert!(actual.ends_with(${expected}), "{}", ${name});`,
};

function generateTests(input: TestFileInput): string {
  // The same names are declared again as the value narrows: captures goes from an Option to the
  // captures themselves, and actual from an Option to the text. DOES_MATCH and DOES_NOT_MATCH need
  // the first form of captures. The constant holds the pattern's text, since Regex::new cannot run
  // in a constant, so each test compiles it anew. get gives None for a group that took no part as
  // well as for a number that does not exist.
  return writeCode([
    "// Add the regex crate, save as tests/regex_test.rs, and run: cargo test",
    "use regex::Regex;",
    "",
    `const PATTERN: &str = ${quote(prefixInlineFlags("rust", input))};`,
    ...writeTests(input.tests, testWords, ({ number, text, group, ...test }) => [
      "",
      "#[test]",
      `fn test_${number}() {`,
      [
        'let pattern = Regex::new(PATTERN).expect("Invalid regex");',
        `let captures = pattern.captures(${text});`,
        ...when(
          test.isGrouped,
          'let captures = captures.expect("Expected a match");',
          `let actual = captures.get(${group}).map(|capture| capture.as_str());`,
        ),
        test.isCompared && 'let actual = actual.expect("Expected a participating capture");',
        "",
        test.assertion,
      ],
      "}",
    ]),
  ]);
}

const replacement: ReplacementSyntax = {
  readsAsTyped: readsWithoutEscapes("rust"),
  writeText: doubleDollars,
  // Without braces Rust takes as many letters, digits and underscores as it can for the name, so
  // $1a would mean a group called 1a. ${1}a is group 1 and then an a.
  writeReference: ({ number }) => `\${${number}}`,
  insertions: { "full-match": `\${0}` },
};

export const rust: CodeLanguage = {
  reference: "https://docs.rs/regex/latest/regex/",
  syntax: "rust",
  // A pattern already typed for Rust is read in that flavor with nothing added. One of another
  // flavor is read as Rust too, but with u as ownFlag.
  getReader: (flavor) => (flavor === "rust" ? { flavor } : { flavor: "rust", ownFlag: "u" }),
  program: { filename: "main.rs", generate: generateProgram },
  replacement,
  testFile: {
    filename: "regex_test.rs",
    framework: {
      name: "Rust testing",
      url: "https://doc.rust-lang.org/book/ch11-01-writing-tests.html",
    },
    generate: generateTests,
  },
};
