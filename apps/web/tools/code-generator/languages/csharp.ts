/*
 * Builds C# source text from a regular expression: a console program that substitutes or lists
 * matches, and an xUnit test class. The exported `csharp` object hands both generators to callers,
 * along with the replacement syntax. Each generator nests arrays of lines to the block depth of
 * the C# code and passes them to `writeCode`. The assertion snippets and the test template share
 * C# variable names (`match`, `group`, `capture`), so renaming them on one side alone yields tests
 * that do not compile.
 */
import type {
  CodeLanguage,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { mapFlags, quoteDotnetPattern } from "../writing/flags.ts";
import { quoteJson } from "../writing/quote-text.ts";
import { doubleDollars, readsWithoutEscapes } from "../writing/replacement-syntax.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { when, writeCode } from "../writing/write-code.ts";

/**
 * Without `isGlobal`, `Replace` gets a count of 1 and the match loop ends in `break`, so
 * `matchCount` stays 0 or 1. Groups are walked by `GetGroupNumbers` because .NET group numbers can
 * have gaps. `GroupNameFromNumber` returns "3" for an unnamed group 3, hence the comparison before
 * a name is printed. `Regexes` comes last since C# wants top-level statements ahead of type
 * declarations.
 */
function generateProgram({ isGlobal, isSubstituting, ...input }: ProgramInput): string {
  // An empty list joins to an empty string, which also drops the comma in the attribute below; two
  // options come out as `A | B`.
  const options = mapFlags("csharp", input.flags).join(" | ");
  return writeCode([
    "// Save as RegexExample.cs and run with .NET 10+: dotnet run --file RegexExample.cs",
    "using System;",
    "using System.Text.RegularExpressions;",
    "",
    "var regex = Regexes.Pattern();",
    "var testStrings = new (string Name, string Value)[] {",
    input.testStrings.map(({ name, value }) => `(${quoteJson(name)}, ${quoteJson(value)}),`),
    "};",
    isSubstituting && `string substitution = ${quoteJson(input.substString)};`,
    "",
    "foreach (var (name, input) in testStrings) {",
    [
      'Console.WriteLine($"Input: {name}");',
      "",
      ...when(
        isSubstituting,
        `string result = regex.Replace(input, substitution${isGlobal ? "" : ", 1"});`,
        "",
        "// Process the substitution result here.",
        'Console.WriteLine($"Result: {result}");',
      ),
      ...when(
        !isSubstituting,
        "int matchCount = 0;",
        "",
        "for (Match match = regex.Match(input); match.Success; match = match.NextMatch()) {",
        [
          "matchCount++;",
          "",
          "// Process this match here. match.Value is the full match; match.Groups holds captures.",
          'Console.WriteLine($"Match {matchCount}: {match.Value}");',
          'Console.WriteLine($"  Range: {match.Index}-{match.Index + match.Length} (UTF-16 code units)");',
          "",
          "foreach (int group in regex.GetGroupNumbers()) {",
          [
            "if (group == 0) continue;",
            "",
            "var capture = match.Groups[group];",
            'string value = capture.Success ? capture.Value : "<unmatched>";',
            'Console.WriteLine($"  Group {group}: {value}");',
            "",
            "string groupName = regex.GroupNameFromNumber(group);",
            'if (groupName != group.ToString()) Console.WriteLine($"  Group {groupName}: {value}");',
          ],
          "}",
          ...when(!isGlobal, "", "break;"),
        ],
        "}",
        "",
        'if (matchCount == 0) Console.WriteLine("No matches.");',
      ),
    ],
    "}",
    "",
    "internal static partial class Regexes {",
    [
      `[GeneratedRegex(${quoteDotnetPattern(input)}${options && `, ${options}`})]`,
      "internal static partial Regex Pattern();",
    ],
    "}",
  ]);
}

/**
 * `expected` is pasted in verbatim, so it has to be a finished C# literal by then.
 */
const testWords: TestWords = {
  quote: quoteJson,
  DOES_MATCH: () => "Assert.True(match.Success);",
  DOES_NOT_MATCH: () => "Assert.False(match.Success);",
  // A group that took no part has `Success` false, while one that matched empty text has it true.
  IS_NULL: () => "Assert.False(group.Success);",
  EQUALS: (expected) => `Assert.Equal(${expected}, capture.Value);`,
  CONTAINS: (expected) =>
    `Assert.True(capture.Value.Contains(${expected}, StringComparison.Ordinal));`,
  // Without `Ordinal`, `StartsWith` and `EndsWith` follow the current culture, so results could
  // differ between machines.
  STARTS_WITH: (expected) =>
    `Assert.True(capture.Value.StartsWith(${expected}, StringComparison.Ordinal));`,
  ENDS_WITH: (expected) =>
    `Assert.True(capture.Value.EndsWith(${expected}, StringComparison.Ordinal));`,
};

/**
 * A compared test asserts `group.Success` before its `foreach`, since a group without captures
 * would run the loop zero times and pass unchecked. That code reads `group`, so `isCompared`
 * relies on `isGrouped` being set too.
 */
function generateTests(input: TestFileInput): string {
  // The constructor call below writes its second argument unconditionally, so an empty list needs
  // a named value.
  const options = mapFlags("csharp", input.flags).join(" | ") || "RegexOptions.None";
  return writeCode([
    "// Add to an xUnit test project and run: dotnet test",
    "using System;",
    "using System.Text.RegularExpressions;",
    "using Xunit;",
    "",
    "public class RegexTests",
    "{",
    [
      `private static readonly Regex Pattern = new Regex(${quoteDotnetPattern(input)}, ${options});`,
      ...writeTests(input.tests, testWords, ({ number, name, text, group, ...test }) => [
        "",
        `[Fact(DisplayName = ${name})]`,
        `public void Test${number}()`,
        "{",
        [
          `Match match = Pattern.Match(${text});`,
          "",
          ...when(
            test.isGrouped,
            'Assert.True(match.Success, "Expected a match");',
            `Group group = match.Groups[${group}];`,
            "",
          ),
          // A group keeps the captures of all its repetitions here, and each is compared.
          ...(test.isCompared
            ? [
                'Assert.True(group.Success, "Expected a participating capture");',
                "",
                "foreach (Capture capture in group.Captures)",
                "{",
                [test.assertion],
                "}",
              ]
            : [test.assertion]),
        ],
        "}",
      ]),
    ],
    "}",
  ]);
}

const replacement: ReplacementSyntax = {
  readsAsTyped: readsWithoutEscapes("dotnet"),
  writeText: doubleDollars,
  // Group 1 before the text `0` becomes `${1}0`, because `$10` can mean group 10. Before a
  // non-digit the short `$1` is enough.
  writeReference: ({ number }, next) => (/^\d/.test(next) ? `\${${number}}` : `$${number}`),
  insertions: {
    "full-match": "$&",
    "precedes-match": "$`",
    "follows-match": "$'",
    "input-string": "$_",
  },
};

export const csharp: CodeLanguage = {
  reference:
    "https://learn.microsoft.com/en-us/dotnet/api/system.text.regularexpressions.regex?view=net-10.0",
  syntax: "csharp",
  getReader: () => ({ flavor: "dotnet" }),
  program: { filename: "RegexExample.cs", generate: generateProgram },
  replacement,
  testFile: {
    filename: "RegexTests.cs",
    framework: { name: "xUnit", url: "https://xunit.net/docs/getting-started/v2/getting-started" },
    generate: generateTests,
  },
};
