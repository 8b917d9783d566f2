/*
 * Writes a PHP program and a PHPUnit class that run a pattern through the preg functions. Both
 * take the pattern literal from writePattern, which decides whether PHP has to match characters
 * instead of bytes. The program either replaces or lists matches, and for listing it brings one
 * match and many matches into the same array shape, so that one loop prints both. The test class
 * gets its assertions from testWords, whose texts rely on the variables that each test method sets
 * first.
 */
import { parseRegex } from "@sievelab/regex-parser";
import { getRegexParserOptions } from "../../../engines/index.ts";
import type {
  CodeLanguage,
  PatternSource,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { toPhpPattern } from "../writing/flags.ts";
import { needsCharacters } from "../writing/needs-characters.ts";
import { quotePhp, quotePhpAsTyped } from "../writing/quote-text.ts";
import { escapeDollars } from "../writing/replacement-syntax.ts";
import { spareStack } from "../writing/spare-stack.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { when, writeCode } from "../writing/write-code.ts";

/** The editor matches characters with and without the flag u; PHP matches bytes, unless the pattern itself says otherwise. */
function writePattern(typed: PatternSource): string {
  // From here on the pattern that spareStack returns is used, so needsCharacters judges the same
  // text that is written out.
  const source = spareStack(typed);
  const { regex, flags } = source;
  // With x, white space is layout and # begins a comment that a line break ends, so such patterns
  // have a quoting function of their own.
  const quote = flags.includes("x") ? quotePhpAsTyped : quotePhp;
  const write = (pattern: PatternSource) => quote(toPhpPattern(pattern));
  // The pattern is parsed only if the flag u is missing, since with u PHP matches characters
  // anyway.
  const isSound =
    flags.includes("u") || !needsCharacters(parseRegex(regex, getRegexParserOptions(source)));
  if (isSound) return write(source);
  // The flag would widen named classes, too.
  const isNamed = /\\[bdsw]|\[:/i.test(regex);
  // In PHP the flag u turns on Unicode classes along with UTF-8, while (*UTF) turns on UTF-8
  // alone. So if characters are needed, \w. becomes (*UTF)\w. and its \w stays with ASCII, while a
  // lone . simply gets the flag u. PCRE2 reads (*UTF) only at the very start of a pattern, so
  // nothing may be put before it.
  return write(
    isNamed ? { ...source, regex: `(*UTF)${regex}` } : { ...source, flags: `${flags}u` },
  );
}

function generateProgram({ isGlobal, isSubstituting, ...input }: ProgramInput): string {
  // With these flags each entry of a match is a pair of value and byte offset, and a group that
  // took no part has the value null. That tells it from a group that matched the empty text.
  const constants = "PREG_OFFSET_CAPTURE | PREG_UNMATCHED_AS_NULL";
  // The preg functions report failure by their result: null from preg_replace, false from the
  // others. The comparison has to be strict, because 0 only means no match. Ranges are in bytes,
  // so é at the start of a text has the range 0-2. A group with a name stands in $match under its
  // name and its number, so it is printed twice.
  return writeCode([
    "<?php",
    "// Save as regex-example.php and run with PHP 8+: php regex-example.php",
    `$regex = ${writePattern(input)};`,
    "$testStrings = [",
    input.testStrings.map(({ name, value }) => `[${quotePhp(name)}, ${quotePhp(value)}],`),
    "];",
    isSubstituting && `$substitution = ${quotePhp(input.substString)};`,
    "",
    "foreach ($testStrings as [$name, $input]) {",
    [
      'echo "Input: ", $name, PHP_EOL;',
      "",
      ...when(
        isSubstituting,
        `$result = preg_replace($regex, $substitution, $input${isGlobal ? "" : ", 1"});`,
        "",
        "if ($result === null) { throw new RuntimeException(preg_last_error_msg()); }",
        "",
        "// Process the substitution result here.",
        'echo "Result: ", $result, PHP_EOL;',
      ),
      ...when(
        !isSubstituting,
        isGlobal
          ? `$count = preg_match_all($regex, $input, $matches, PREG_SET_ORDER | ${constants});`
          : `$count = preg_match($regex, $input, $match, ${constants});`,
        "",
        "if ($count === false) { throw new RuntimeException(preg_last_error_msg()); }",
        ...when(!isGlobal, "", "$matches = $count === 1 ? [$match] : [];"),
        "",
        "foreach ($matches as $index => $match) {",
        [
          "// Process this match here. Each entry contains [value, byte offset].",
          'echo "Match ", $index + 1, ": ", $match[0][0], PHP_EOL;',
          'echo "  Range: ", $match[0][1], "-", $match[0][1] + strlen($match[0][0]), " (bytes)", PHP_EOL;',
          "",
          "foreach ($match as $group => [$value, $offset]) {",
          [
            "if ($group === 0) { continue; }",
            "",
            'echo "  Group ", $group, ": ", $value ?? "<unmatched>", PHP_EOL;',
          ],
          "}",
        ],
        "}",
        "",
        'if ($count === 0) { echo "No matches.", PHP_EOL; }',
      ),
    ],
    "}",
  ]);
}

const testWords: TestWords = {
  quote: quotePhp,
  // preg_match returns the number 1 or 0, not a boolean, and assertSame compares types too. The
  // result false has already failed in assertNotFalse by then.
  DOES_MATCH: () => "self::assertSame(1, $matched, $message);",
  DOES_NOT_MATCH: () => "self::assertSame(0, $matched, $message);",
  IS_NULL: () => "self::assertNull($actual, $message);",
  EQUALS: (expected) => `self::assertSame(${expected}, $actual, $message);`,
  CONTAINS: (expected) => `self::assertStringContainsString(${expected}, $actual, $message);`,
  // str_starts_with and str_ends_with answer true for an empty expected text.
  STARTS_WITH: (expected) => `self::assertTrue(str_starts_with($actual, ${expected}), $message);`,
  ENDS_WITH: (expected) => `self::assertTrue(str_ends_with($actual, ${expected}), $message);`,
};

function generateTests(input: TestFileInput): string {
  // assertNotFalse comes first, so that an error of the regex engine is reported with its own
  // message and not as a missing match. The ?? null covers a group number that the pattern does
  // not have, which then counts as an absent capture.
  return writeCode([
    "<?php",
    "// Requires PHPUnit. Save as RegexTest.php and run: vendor/bin/phpunit RegexTest.php",
    "use PHPUnit\\Framework\\TestCase;",
    "",
    "final class RegexTest extends TestCase",
    "{",
    [
      `private const PATTERN = ${writePattern(input)};`,
      ...writeTests(input.tests, testWords, ({ number, name, text, group, ...test }) => [
        "",
        `public function testCase${number}(): void`,
        "{",
        [
          `$message = ${name};`,
          `$matched = preg_match(self::PATTERN, ${text}, $matches, PREG_UNMATCHED_AS_NULL);`,
          "",
          "self::assertNotFalse($matched, preg_last_error_msg());",
          ...when(
            test.isGrouped,
            "self::assertSame(1, $matched, $message);",
            `$actual = $matches[${group}] ?? null;`,
            "",
          ),
          test.isCompared && "self::assertNotNull($actual, $message);",
          test.assertion,
        ],
        "}",
      ]),
    ],
    "}",
  ]);
}

const replacement: ReplacementSyntax = {
  writeText: escapeDollars,
  writeReference: ({ number }, next) => {
    // PHP reads at most two digits as a group number in a replacement, so 100 and above cannot be
    // written.
    if (number > 99) return null;
    // Braces are needed only before a digit: group 1 followed by 0 becomes ${1}0, as $10 would
    // mean group 10. Before other text $1 is enough.
    return /^\d/.test(next) ? `\${${number}}` : `$${number}`;
  },
  insertions: { "full-match": `\${0}` },
};

export const php: CodeLanguage = {
  reference: "https://www.php.net/manual/en/ref.pcre.php",
  syntax: "php",
  getReader: () => ({ flavor: "pcre2", unicodeFlag: "u" }),
  program: { filename: "regex-example.php", generate: generateProgram },
  replacement,
  testFile: {
    filename: "RegexTest.php",
    framework: {
      name: "PHPUnit",
      url: "https://docs.phpunit.de/en/12.5/writing-tests-for-phpunit.html",
    },
    generate: generateTests,
  },
};
