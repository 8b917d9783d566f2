/*
 * Builds Go source text from a regular expression: a `main` program that substitutes or lists
 * matches, and a test function with one subtest per case. Flags travel inside the pattern, since
 * `regexp.MustCompile` takes no options. Both outputs work on the index slices of the `regexp`
 * package, in which group n occupies positions 2n and 2n+1 as byte offsets. Go rejects unused
 * variables and imports, so several lines are written only when later ones use them.
 */
import type {
  CodeLanguage,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { prefixInlineFlags } from "../writing/flags.ts";
import { quoteGo } from "../writing/quote-text.ts";
import { doubleDollars, readsWithoutEscapes } from "../writing/replacement-syntax.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { type CodeLines, when, writeCode } from "../writing/write-code.ts";

/**
 * Expects `re`, `input` and `substitution` to be declared by the surrounding program. The single
 * replacement is spliced by hand: for `\d` on `a1b2` with `<${0}>`, `match` is [1 2], the expanded
 * text is `<1>`, and the result is `a` + `<1>` + `b2`. With no match, `result` keeps the input.
 */
function replaceInText(isGlobal: boolean): CodeLines {
  return [
    ...when(isGlobal, "result := re.ReplaceAllString(input, substitution)"),
    // The library replaces all matches or none.
    ...when(
      !isGlobal,
      "result := input",
      "",
      "if match := re.FindStringSubmatchIndex(input); match != nil {",
      [
        "replacement := re.ExpandString(nil, substitution, input, match)",
        "result = input[:match[0]] + string(replacement) + input[match[1]:]",
      ],
      "}",
    ),
    "",
    "// Process the substitution result here.",
    'fmt.Println("Result:", result)',
  ];
}

/**
 * The limit -1 asks for all matches, 1 for the first alone. For `(a)|(b)` on `b`, `match` is [0 1
 * -1 -1 0 1], so `len(match)/2` is 3 and the loop visits groups 1 and 2. The -1 of group 1 leaves
 * `<unmatched>` in place; slicing with it would panic. `SubexpNames` holds an empty string for an
 * unnamed group, which skips the second print.
 */
function listMatches(isGlobal: boolean): CodeLines {
  return [
    `matches := re.FindAllStringSubmatchIndex(input, ${isGlobal ? "-1" : "1"})`,
    "",
    "for index, match := range matches {",
    [
      "// Process this match here. Each pair in match contains start/end byte offsets.",
      'fmt.Printf("Match %d: %s\\n", index + 1, input[match[0]:match[1]])',
      'fmt.Printf("  Range: %d-%d (bytes)\\n", match[0], match[1])',
      "",
      "for group := 1; group < len(match)/2; group++ {",
      [
        'value := "<unmatched>"',
        "",
        "if match[2*group] >= 0 {",
        ["value = input[match[2*group]:match[2*group+1]]"],
        "}",
        "",
        'fmt.Printf("  Group %d: %s\\n", group, value)',
        "",
        'if name := re.SubexpNames()[group]; name != "" {',
        ['fmt.Printf("  Group %s: %s\\n", name, value)'],
        "}",
      ],
      "}",
    ],
    "}",
    "",
    'if len(matches) == 0 { fmt.Println("No matches.") }',
  ];
}

/**
 * `substitution` is declared only in substituting mode, because an unused local variable stops a
 * Go build.
 */
function generateProgram({ isGlobal, isSubstituting, ...input }: ProgramInput): string {
  return writeCode([
    "// Save as regex_example.go and run: go run regex_example.go",
    "package main",
    "",
    "import (",
    ['"fmt"', '"regexp"'],
    ")",
    "",
    "func main() {",
    [
      `re := regexp.MustCompile(${quoteGo(prefixInlineFlags("golang", input))})`,
      "testStrings := []struct{ name, value string }{",
      input.testStrings.map(({ name, value }) => `{${quoteGo(name)}, ${quoteGo(value)}},`),
      "}",
      isSubstituting && `substitution := ${quoteGo(input.substString)}`,
      "",
      "for _, test := range testStrings {",
      [
        "input := test.value",
        'fmt.Println("Input:", test.name)',
        "",
        ...(isSubstituting ? replaceInText(isGlobal) : listMatches(isGlobal)),
      ],
      "}",
    ],
    "}",
  ]);
}

/**
 * These are conditions rather than statements: the test template negates each one inside `if
 * !(...)` and fails the subtest when it does not hold.
 */
const testWords: TestWords = {
  quote: quoteGo,
  DOES_MATCH: () => "match != nil",
  DOES_NOT_MATCH: () => "match == nil",
  // `actual` is a pointer so that a group which took no part (nil) stays distinct from one that
  // matched empty text.
  IS_NULL: () => "actual == nil",
  // The dereference here and in the entries below relies on the nil check that `isCompared` puts
  // first; `t.Fatal` ends the subtest before a nil pointer is read.
  EQUALS: (expected) => `*actual == ${expected}`,
  CONTAINS: (expected) => `strings.Contains(*actual, ${expected})`,
  STARTS_WITH: (expected) => `strings.HasPrefix(*actual, ${expected})`,
  ENDS_WITH: (expected) => `strings.HasSuffix(*actual, ${expected})`,
};

/** The tool's own check refuses a file in which a text that is no format looks like one. */
function failWith(message: string): string {
  const text = quoteGo(message);
  // With criteria `EQUALS` and compared text `50%`, the message goes in as an argument of `%s`, so
  // its percent sign is not read as a verb.
  return message.includes("%") ? `t.Fatalf("%s", ${text})` : `t.Fatal(${text})`;
}

/**
 * `WITH` covers both `STARTS_WITH` and `ENDS_WITH`, which together with `CONTAINS` are the
 * conditions that call the `strings` package. A new condition using that package has to be matched
 * here as well.
 */
function generateTests(input: TestFileInput): string {
  // Go refuses a file that imports what it does not use.
  const usesStrings = input.tests.some(({ criteria }) => /CONTAINS|WITH/.test(criteria));
  return writeCode([
    "// Save as regex_test.go in your package and run: go test",
    "package main",
    "",
    "import (",
    ['"regexp"', usesStrings && '"strings"', '"testing"'],
    ")",
    "",
    "func TestRegex(t *testing.T) {",
    [
      `pattern := regexp.MustCompile(${quoteGo(prefixInlineFlags("golang", input))})`,
      ...writeTests(input.tests, testWords, ({ test, name, text, group, ...parts }) => {
        // Group 2 gives 4 and 5. If the pattern has one group, `match` has length 4, so `5 <
        // len(match)` fails and `actual` stays nil instead of the index panicking.
        const start = 2 * group;
        const end = start + 1;
        const expectation = parts.isCompared ? `: ${test.compareString}` : "";
        return [
          "",
          `t.Run(${name}, func(t *testing.T) {`,
          [
            `input := ${text}`,
            "match := pattern.FindStringSubmatchIndex(input)",
            ...when(
              parts.isGrouped,
              "",
              "if match == nil {",
              ['t.Fatal("Expected a match")'],
              "}",
              "",
              "var actual *string",
              "",
              `if ${end} < len(match) && match[${start}] >= 0 {`,
              [`value := input[match[${start}]:match[${end}]]`, "actual = &value"],
              "}",
            ),
            ...when(
              parts.isCompared,
              "",
              "if actual == nil {",
              ['t.Fatal("Expected a participating capture")'],
              "}",
            ),
            "",
            `if !(${parts.assertion}) {`,
            [failWith(`Expected ${test.criteria}${expectation}`)],
            "}",
          ],
          "})",
        ];
      }),
    ],
    "}",
  ]);
}

const replacement: ReplacementSyntax = {
  readsAsTyped: readsWithoutEscapes("golang"),
  writeText: doubleDollars,
  // Go takes the longest run of letters, digits and underscores as the name, so `$1px` would look
  // up a group called `1px`. Braces end the number whatever follows.
  writeReference: ({ number }) => `\${${number}}`,
  insertions: { "full-match": `\${0}` },
};

export const golang: CodeLanguage = {
  reference: "https://pkg.go.dev/regexp",
  syntax: "go",
  getReader: () => ({ flavor: "golang" }),
  program: { filename: "regex_example.go", generate: generateProgram },
  replacement,
  testFile: {
    filename: "regex_test.go",
    framework: { name: "Go testing", url: "https://pkg.go.dev/testing" },
    generate: generateTests,
  },
};
