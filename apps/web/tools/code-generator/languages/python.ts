/*
 * Writes a Python program and a unittest class around the re module. Each compiles the pattern
 * once and then runs it over the texts, with flags that mapFlags turns into constants joined by a
 * vertical bar. The program substitutes or lists matches. The test methods set match, actual and
 * message, which the assertions from testWords then read.
 */
import type {
  CodeLanguage,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { mapFlags } from "../writing/flags.ts";
import { quoteJson } from "../writing/quote-text.ts";
import { doubleBackslashes } from "../writing/replacement-syntax.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { when, writeCode } from "../writing/write-code.ts";

function generateProgram({ regex, flags, isGlobal, isSubstituting, ...input }: ProgramInput) {
  // Without flags this is the empty string, and the && below then leaves the whole argument out of
  // re.compile.
  const options = mapFlags("python", flags).join(" | ");
  // Both loops, over numbers and over names, use this line, so each of them must call its
  // variables group and value. The test is for None and not for truth, because a group may have
  // matched the empty text.
  const group = `print(f"  Group {group}: {value if value is not None else '<unmatched>'}")`;
  // match_count is set to 0 before the loop because enumerate assigns nothing when there is no
  // match, and the line after the loop reads it. A search that is not global uses the same loop
  // and leaves it with break after the first match, so the break has to stay last. A substitution
  // gets count=1 instead.
  return writeCode([
    "# Save as regex_example.py and run: python3 regex_example.py",
    "import re",
    "",
    `pattern = re.compile(${quoteJson(regex)}${options && `, flags=${options}`})`,
    "test_strings = [",
    input.testStrings.map(({ name, value }) => `(${quoteJson(name)}, ${quoteJson(value)}),`),
    "]",
    isSubstituting && `substitution = ${quoteJson(input.substString)}`,
    "",
    "for name, input in test_strings:",
    [
      'print(f"Input: {name}")',
      "",
      ...when(
        isSubstituting,
        `result = pattern.sub(substitution, input${isGlobal ? "" : ", count=1"})`,
        "",
        "# Process the substitution result here.",
        'print(f"Result: {result}")',
      ),
      ...when(
        !isSubstituting,
        "match_count = 0",
        "",
        "for match_count, match in enumerate(pattern.finditer(input), start=1):",
        [
          "# Process this match here. match[0] is the full match; match[1], ... are captures.",
          'print(f"Match {match_count}: {match[0]}")',
          'print(f"  Range: {match.start()}-{match.end()} (code points)")',
          "",
          "for group, value in enumerate(match.groups(), start=1):",
          [group],
          "",
          "for group, value in match.groupdict().items():",
          [group],
          ...when(!isGlobal, "", "break"),
        ],
        "",
        "if match_count == 0:",
        ['print("No matches.")'],
      ),
    ],
  ]);
}

/**
 * The first two assertions look at match, the others at actual. re gives None both for no match
 * and for a group that took no part.
 */
const testWords: TestWords = {
  quote: quoteJson,
  DOES_MATCH: () => "self.assertIsNotNone(match, message)",
  DOES_NOT_MATCH: () => "self.assertIsNone(match, message)",
  IS_NULL: () => "self.assertIsNone(actual, message)",
  EQUALS: (expected) => `self.assertEqual(actual, ${expected}, message)`,
  // assertIn takes the part first and the whole second, the other way round from the methods
  // below.
  CONTAINS: (expected) => `self.assertIn(${expected}, actual, message)`,
  STARTS_WITH: (expected) => `self.assertTrue(actual.startswith(${expected}), message)`,
  ENDS_WITH: (expected) => `self.assertTrue(actual.endswith(${expected}), message)`,
};

function generateTests({ regex, flags, tests }: TestFileInput): string {
  const options = mapFlags("python", flags).join(" | ");
  // match.group raises an IndexError for a number the pattern does not have, so the number is
  // compared with PATTERN.groups first. With one group, a test on group 2 gets None and counts as
  // an absent capture. search finds a match anywhere in the text, while re's match would look at
  // its start only.
  return writeCode([
    "# Save as test_regex.py and run: python -m unittest test_regex.py",
    "import re",
    "import unittest",
    "",
    `PATTERN = re.compile(${quoteJson(regex)}${options && `, ${options}`})`,
    "",
    "class RegexTests(unittest.TestCase):",
    writeTests(tests, testWords, ({ number, name, text, group, assertion, ...test }) => [
      number > 1 && "",
      `def test_${number}(self):`,
      [
        `message = ${name}`,
        `match = PATTERN.search(${text})`,
        "",
        ...when(
          test.isGrouped,
          "self.assertIsNotNone(match, message)",
          `actual = match.group(${group}) if ${group} <= PATTERN.groups else None`,
          "",
        ),
        test.isCompared && "self.assertIsNotNone(actual, message)",
        assertion,
      ],
    ]),
    "",
    'if __name__ == "__main__":',
    ["unittest.main()"],
  ]);
}

const replacement: ReplacementSyntax = {
  readsAsTyped: (flavor) => flavor === "python",
  writeText: doubleBackslashes,
  // The long form ends the number clearly: group 1 followed by 0 is \g<1>0, while \10 would mean
  // group 10.
  writeReference: ({ number }) => `\\g<${number}>`,
  insertions: { "full-match": "\\g<0>" },
};

export const python: CodeLanguage = {
  reference: "https://docs.python.org/3.14/library/re.html",
  syntax: "python",
  // Python's \w and \d go beyond ASCII in str patterns until its ASCII flag is set, so the reader
  // is told the flag that narrows classes, not one that widens them.
  getReader: () => ({ flavor: "python", asciiFlag: "a" }),
  program: { filename: "regex_example.py", generate: generateProgram },
  replacement,
  testFile: {
    filename: "test_regex.py",
    framework: { name: "unittest", url: "https://docs.python.org/3.14/library/unittest.html" },
    generate: generateTests,
  },
};
