/*
 * Writes two Swift sources around NSRegularExpression: a script that prints matches or a
 * substitution result for each test string, and an XCTest class with one method per test. The
 * shared fragments are lines of Swift that refer to variables by name, so input, stringRange,
 * regex, range and group must be declared by the code that surrounds them. Ranges are counted in
 * UTF-16 units throughout, and text is cut through NSString, which counts the same way.
 */
import type {
  CodeLanguage,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { getSwiftFlagNotes, mapFlags } from "../writing/flags.ts";
import { quoteBraced } from "../writing/quote-text.ts";
import { escapeDollars } from "../writing/replacement-syntax.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { type CodeLines, when, writeCode } from "../writing/write-code.ts";

const quote = (text: string) => quoteBraced(text);

/**
 * Both loops of listMatches splice this in after binding group and range; group is a number in one
 * and a name in the other. A group that took no part has the location NSNotFound, and
 * substring(with:) would raise an exception on that range.
 */
const printGroup = [
  'let value = range.location == NSNotFound ? "<unmatched>" : (input as NSString).substring(with: range)',
  'print("  Group \\(group): \\(value)")',
];

/**
 * Without the global flag just the first match is replaced, by hand. The offset is 0 because no
 * earlier replacement has shifted the match's range, and without a match result stays equal to
 * input.
 */
function replaceInText(isGlobal: boolean): CodeLines {
  return [
    ...when(
      isGlobal,
      "let result = regex.stringByReplacingMatches(in: input, range: stringRange, withTemplate: substitution)",
    ),
    ...when(
      !isGlobal,
      "var result = input",
      "",
      "if let match = regex.firstMatch(in: input, range: stringRange) {",
      [
        "let replacement = regex.replacementString(for: match, in: input, offset: 0, template: substitution)",
        "result = (input as NSString).replacingCharacters(in: match.range, with: replacement)",
      ],
      "}",
    ),
    "",
    "// Process the substitution result here.",
    'print("Result: \\(result)")',
  ];
}

/**
 * firstMatch gives an optional, which compactMap turns into an array of none or one, so the same
 * loop and the isEmpty check serve both modes. A pattern without groups has numberOfRanges 1, and
 * 1..<1 runs no group loop. Named groups are printed a second time under their names.
 */
function listMatches({ isGlobal, namedGroups }: ProgramInput): CodeLines {
  return [
    isGlobal
      ? "let matches = regex.matches(in: input, range: stringRange)"
      : "let matches = [regex.firstMatch(in: input, range: stringRange)].compactMap { $0 }",
    "",
    "for (index, match) in matches.enumerated() {",
    [
      "// Process this match here. range(at: 0) is the full match; range(at: 1), ... are captures.",
      "let value = (input as NSString).substring(with: match.range)",
      'print("Match \\(index + 1): \\(value)")',
      'print("  Range: \\(match.range.location)-\\(NSMaxRange(match.range)) (UTF-16 code units)")',
      "",
      "for group in 1..<match.numberOfRanges {",
      ["let range = match.range(at: group)", ...printGroup],
      "}",
      ...when(
        namedGroups.length > 0,
        "",
        `for group in [${namedGroups.map(quote).join(", ")}] {`,
        ["let range = match.range(withName: group)", ...printGroup],
        "}",
      ),
    ],
    "}",
    "",
    'if matches.isEmpty { print("No matches.") }',
  ];
}

/**
 * The range's length is utf16.count, since an emoji such as 😀 is one Character but two UTF-16
 * units, and count would leave the end of the text unsearched. An invalid pattern stops the script
 * at try!.
 */
function generateProgram(input: ProgramInput): string {
  return writeCode([
    "// Save as RegexExample.swift and run: swift RegexExample.swift",
    "import Foundation",
    "",
    ...getSwiftFlagNotes(input.flags),
    `let pattern = ${quote(input.regex)}`,
    `let regex = try! NSRegularExpression(pattern: pattern, options: [${mapFlags("swift", input.flags).join(", ")}])`,
    "let testStrings: [(name: String, value: String)] = [",
    input.testStrings.map(({ name, value }) => `(${quote(name)}, ${quote(value)}),`),
    "]",
    input.isSubstituting && `let substitution = ${quote(input.substString)}`,
    "",
    "for (name, input) in testStrings {",
    [
      'print("Input: \\(name)")',
      "",
      "let stringRange = NSRange(location: 0, length: input.utf16.count)",
      ...(input.isSubstituting ? replaceInText(input.isGlobal) : listMatches(input)),
    ],
    "}",
  ]);
}

/**
 * NSString finds no range for an empty string, so an empty expected text is accepted before the
 * search.
 */
const findsExpected = (options: string) =>
  `XCTAssertTrue(expected.isEmpty || actual.range(of: expected, options: ${options}).location != NSNotFound, message)`;

const testWords: TestWords = {
  quote,
  DOES_MATCH: () => "XCTAssertNotNil(match, message)",
  DOES_NOT_MATCH: () => "XCTAssertNil(match, message)",
  IS_NULL: () => "XCTAssertNil(capture, message)",
  // A literal comparison keeps "é" as one code point apart from "e" with a combining accent, which
  // Swift's own == on strings treats as equal.
  EQUALS: () =>
    "XCTAssertEqual(actual.compare(expected, options: .literal), .orderedSame, message)",
  CONTAINS: () => findsExpected(".literal"),
  STARTS_WITH: () => findsExpected("[.literal, .anchored]"),
  // Anchored alone ties the search to the start; together with backwards it ties it to the end.
  ENDS_WITH: () => findsExpected("[.literal, .anchored, .backwards]"),
};

/**
 * The assertions in testWords read match, capture, actual, expected and message, so these names
 * must stay in step. A group number beyond the pattern's groups gives a nil capture instead of an
 * exception: with two groups numberOfRanges is 3, and group 3 takes the NSNotFound branch.
 */
function generateTests({ regex, flags, tests }: TestFileInput): string {
  const options = mapFlags("swift", flags).join(", ");
  return writeCode([
    "// Add to an XCTest target and run its tests in Xcode or with swift test.",
    "import Foundation",
    "import XCTest",
    ...getSwiftFlagNotes(flags),
    "",
    "final class RegexTests: XCTestCase {",
    writeTests(tests, testWords, ({ number, name, text, group, expected, ...test }) => [
      number > 1 && "",
      `func test${number}() throws {`,
      [
        `let message = ${name}`,
        `let pattern = try NSRegularExpression(pattern: ${quote(regex)}, options: [${options}])`,
        `let input = ${text}`,
        "let match = pattern.firstMatch(in: input, range: NSRange(location: 0, length: input.utf16.count))",
        ...when(
          test.isGrouped,
          "let matched = try XCTUnwrap(match, message)",
          `let range = ${group} < matched.numberOfRanges ? matched.range(at: ${group}) : NSRange(location: NSNotFound, length: 0)`,
          "let capture = range.location == NSNotFound ? nil : (input as NSString).substring(with: range)",
        ),
        ...when(
          test.isCompared,
          "let actual = try XCTUnwrap(capture, message) as NSString",
          `let expected = ${expected}`,
        ),
        "",
        test.assertion,
      ],
      "}",
    ]),
    "}",
  ]);
}

/**
 * Group 1 followed by the text "0" becomes $1\0, as $10 could be read as group 10.
 */
const replacement: ReplacementSyntax = {
  writeText: escapeDollars,
  // The backslash takes the next digit out of the number.
  writeReference: ({ number }, next) => `$${number}${/^\d/.test(next) ? "\\" : ""}`,
  insertions: { "full-match": "$0" },
};

export const swift: CodeLanguage = {
  reference: "https://developer.apple.com/documentation/foundation/nsregularexpression",
  syntax: "swift",
  getReader: () => ({ flavor: "java" }),
  program: { filename: "RegexExample.swift", generate: generateProgram },
  replacement,
  testFile: {
    filename: "RegexTests.swift",
    framework: { name: "XCTest", url: "https://developer.apple.com/documentation/xctest" },
    generate: generateTests,
  },
};
