/*
 * Builds Java source text from a regular expression: a single-file program that substitutes or
 * lists matches, and a JUnit Jupiter test class. Both obtain their `Pattern.compile` call from one
 * helper, so program and tests run the same pattern with the same options. The test template
 * declares `message`, `matched` and `actual` under the names that the assertion snippets read, and
 * the two must change together.
 */
import type {
  CodeLanguage,
  PatternSource,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { leaveAscii, mapFlags } from "../writing/flags.ts";
import { quoteJava } from "../writing/quote-text.ts";
import { escapeDollars, readsWithoutEscapes } from "../writing/replacement-syntax.ts";
import { spareStack } from "../writing/spare-stack.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { when, writeCode } from "../writing/write-code.ts";

/**
 * The regex and the flags are both taken from the result of `spareStack`, not from `source`, so
 * that they stay a matching pair. Without options the call has a single argument and no trailing
 * comma.
 */
function compilePattern(source: PatternSource): string {
  const { regex, flags } = spareStack(source);
  const options = mapFlags("java", flags).join(" | ");
  return `Pattern.compile(${quoteJava(regex)}${options && `, ${options}`})`;
}

/**
 * Used in two loops, where `group` is an `int` in one and a `String` in the other. That works
 * because `Matcher.group` has an overload for each. Null means the group took no part in the
 * match.
 */
const printGroup = [
  "String value = match.group(group);",
  'System.out.println("  Group " + group + ": " + (value == null ? "<unmatched>" : value));',
];

/**
 * `namedGroups` is written out as an array literal because the regex API of Java 11, the oldest
 * release the header promises, has no public way to list group names. With no names that loop is
 * left out. `isGlobal` picks `while` or `if` around `find()`, which moves past empty matches by
 * itself, so the loop needs no advance step.
 */
function generateProgram({ isGlobal, isSubstituting, namedGroups, ...input }: ProgramInput) {
  // Names and values both end up as literals in the source, so a single non-ASCII test name is
  // enough to add the encoding option to the command.
  const texts = input.testStrings.flatMap(({ name, value }) => [name, value]);
  // Before Java 18 the source would be read in the system's encoding.
  const encoding = leaveAscii([input.regex, input.substString, ...texts])
    ? "-Dfile.encoding=UTF-8 "
    : "";
  // The encoding option carries its own trailing space, so the command reads `java Example.java`
  // when it is empty.
  return writeCode([
    `// Save as Example.java and run with Java 11+: java ${encoding}Example.java`,
    "import java.util.regex.Matcher;",
    "import java.util.regex.Pattern;",
    "",
    "public class Example {",
    [
      "public static void main(String[] args) {",
      [
        `final Pattern pattern = ${compilePattern(input)};`,
        "final String[][] testStrings = {",
        input.testStrings.map(({ name, value }) => `{${quoteJava(name)}, ${quoteJava(value)}},`),
        "};",
        isSubstituting && `final String substitution = ${quoteJava(input.substString)};`,
        "",
        "for (String[] test : testStrings) {",
        [
          'System.out.println("Input: " + test[0]);',
          "",
          "final Matcher match = pattern.matcher(test[1]);",
          ...when(
            isSubstituting,
            `final String result = match.${isGlobal ? "replaceAll" : "replaceFirst"}(substitution);`,
            "",
            "// Process the substitution result here.",
            'System.out.println("Result: " + result);',
          ),
          ...when(
            !isSubstituting,
            "int matchCount = 0;",
            "",
            `${isGlobal ? "while" : "if"} (match.find()) {`,
            [
              "matchCount++;",
              "",
              "// Process this match here. group(0) is the full match; group(1), ... are captures.",
              'System.out.println("Match " + matchCount + ": " + match.group());',
              'System.out.println("  Range: " + match.start() + "-" + match.end() + " (UTF-16 code units)");',
              "",
              "for (int group = 1; group <= match.groupCount(); group++) {",
              printGroup,
              "}",
              ...when(
                namedGroups.length > 0,
                "",
                `for (String group : new String[]{${namedGroups.map(quoteJava).join(", ")}}) {`,
                printGroup,
                "}",
              ),
            ],
            "}",
            "",
            'if (matchCount == 0) System.out.println("No matches.");',
          ),
        ],
        "}",
      ],
      "}",
    ],
    "}",
  ]);
}

/**
 * JUnit Jupiter takes the failure message as the last argument, after the expected and actual
 * values.
 */
const testWords: TestWords = {
  quote: quoteJava,
  DOES_MATCH: () => "assertTrue(matched, message);",
  DOES_NOT_MATCH: () => "assertFalse(matched, message);",
  IS_NULL: () => "assertNull(actual, message);",
  EQUALS: (expected) => `assertEquals(${expected}, actual, message);`,
  // `actual` would throw here if it were null, as in the two entries below, so `assertNotNull` has
  // to run first; `isCompared` adds it.
  CONTAINS: (expected) => `assertTrue(actual.contains(${expected}), message);`,
  STARTS_WITH: (expected) => `assertTrue(actual.startsWith(${expected}), message);`,
  ENDS_WITH: (expected) => `assertTrue(actual.endsWith(${expected}), message);`,
};

/**
 * Methods are named by number because a test's name need not be a Java identifier; the name
 * becomes the assertion message instead. `find()` runs once and its result is stored, since a
 * second call would move on to the next match. `group(n)` throws without a match or when n exceeds
 * `groupCount()`, hence the assertion before it and the range check that turns a missing group
 * into null.
 */
function generateTests(input: TestFileInput): string {
  return writeCode([
    "// Save as RegexTest.java in a JUnit Jupiter test source directory.",
    "import java.util.regex.Matcher;",
    "import java.util.regex.Pattern;",
    "import org.junit.jupiter.api.Test;",
    "import static org.junit.jupiter.api.Assertions.*;",
    "",
    "public class RegexTest {",
    [
      `private static final Pattern PATTERN = ${compilePattern(input)};`,
      ...writeTests(input.tests, testWords, ({ number, name, text, group, ...test }) => [
        "",
        "@Test",
        `void test${number}() {`,
        [
          `String message = ${name};`,
          `Matcher match = PATTERN.matcher(${text});`,
          "boolean matched = match.find();",
          "",
          ...when(
            test.isGrouped,
            "assertTrue(matched, message);",
            `String actual = ${group} <= match.groupCount() ? match.group(${group}) : null;`,
            "",
          ),
          test.isCompared && "assertNotNull(actual, message);",
          test.assertion,
        ],
        "}",
      ]),
    ],
    "}",
  ]);
}

/**
 * Group 1 before the text `0` becomes `$1\0`: Java reads group 1 and then a literal `0`, where
 * `$10` would mean group 10 if the pattern has one.
 */
const replacement: ReplacementSyntax = {
  readsAsTyped: readsWithoutEscapes("java"),
  writeText: escapeDollars,
  // The backslash takes the next digit out of the number.
  writeReference: ({ number }, next) => `$${number}${/^\d/.test(next) ? "\\" : ""}`,
  insertions: { "full-match": "$0" },
};

export const java: CodeLanguage = {
  reference:
    "https://docs.oracle.com/en/java/javase/25/docs/api/java.base/java/util/regex/Pattern.html",
  syntax: "java",
  // The flavor argument is ignored, so a pattern from another flavor is also read by Java's rules.
  getReader: () => ({ flavor: "java", unicodeFlag: "U" }),
  program: { filename: "Example.java", generate: generateProgram },
  replacement,
  testFile: {
    filename: "RegexTest.java",
    framework: { name: "JUnit", url: "https://junit.org/junit5/docs/current/user-guide/" },
    generate: generateTests,
  },
};
