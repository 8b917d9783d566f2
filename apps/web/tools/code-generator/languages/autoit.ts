/*
 * Writes AutoIt scripts for a pattern: a program that lists matches or replaces in each test
 * string, and a test file that counts failed checks. Both are built as arrays of lines, with
 * nested arrays for the bodies of blocks, and `writeCode` turns them into text. The exported
 * record joins these generators with the flavor AutoIt reads and the way it writes replacements.
 * Tests of numbered groups are refused there, and the test generator relies on that.
 */
import { t } from "@sievelab/translations";
import type {
  CodeLanguage,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { toAutoItPattern } from "../writing/flags.ts";
import { assignAutoItString } from "../writing/quote-text.ts";
import { doubleBackslashes } from "../writing/replacement-syntax.ts";
import { getTestName } from "../writing/test-parts.ts";
import { type CodeLines, when, writeCode } from "../writing/write-code.ts";

function listMatches(isGlobal: boolean): CodeLines {
  const mode = isGlobal ? "$STR_REGEXPARRAYGLOBALFULLMATCH" : "$STR_REGEXPARRAYFULLMATCH";
  return [
    `Local $aMatches = StringRegExp($sInput, $sRegex, ${mode})`,
    "Local $iError = @error",
    "",
    "If $iError = 2 Then",
    ['ConsoleWrite("Invalid pattern." & @CRLF)', "Exit 1"],
    "ElseIf $iError = 1 Then",
    ['ConsoleWrite("No matches." & @CRLF)'],
    "Else",
    [
      `For $iMatch = 0 To ${isGlobal ? "UBound($aMatches) - 1" : "0"}`,
      [
        `Local $aMatch = ${isGlobal ? "$aMatches[$iMatch]" : "$aMatches"}`,
        "",
        "; Process this match here. $aMatch[0] is the full match; [1], ... are captures.",
        'ConsoleWrite("Match " & ($iMatch + 1) & ": " & $aMatch[0] & @CRLF)',
        "",
        "For $iGroup = 1 To UBound($aMatch) - 1",
        ['ConsoleWrite("  Group " & $iGroup & ": " & $aMatch[$iGroup] & @CRLF)'],
        "Next",
      ],
      "Next",
    ],
    "EndIf",
  ];
}

/**
 * Without test strings the array still gets one row, while the loop from 0 to -1 does not run. A
 * replacement that is not global passes a count of 1; without a count, AutoIt replaces every
 * match.
 */
function generateProgram({ isGlobal, isSubstituting, testStrings, ...input }: ProgramInput) {
  return writeCode([
    "; Save as RegexExample.au3 and run with AutoIt in SciTE (F5) to see console output.",
    "#include <StringConstants.au3>",
    "",
    assignAutoItString("sRegex", toAutoItPattern(input)),
    `Local $aTests[${Math.max(1, testStrings.length)}][2]`,
    ...testStrings.flatMap(({ name, value }, index) => [
      assignAutoItString(`aTests[${index}][0]`, name, false),
      assignAutoItString(`aTests[${index}][1]`, value, false),
    ]),
    isSubstituting && assignAutoItString("sSubstitution", input.substString),
    "",
    `For $iInput = 0 To ${testStrings.length - 1}`,
    [
      "Local $sInput = $aTests[$iInput][1]",
      'ConsoleWrite("Input: " & $aTests[$iInput][0] & @CRLF)',
      "",
      ...when(
        isSubstituting,
        `Local $sResult = StringRegExpReplace($sInput, $sRegex, $sSubstitution${isGlobal ? "" : ", 1"})`,
        "If @error Then Exit 1",
        "",
        "; Process the substitution result here.",
        'ConsoleWrite("Result: " & $sResult & @CRLF)',
      ),
      ...when(!isSubstituting, ...listMatches(isGlobal)),
    ],
    "Next",
  ]);
}

/**
 * These expressions use `$aMatch`, `$sActual` and `$sExpected`, which the test function must
 * declare first. The argument 1 makes the comparisons heed case. An empty expected text passes
 * CONTAINS by its own clause. For ENDS_WITH, an expected "ab" has length 2, so the last two
 * characters of "x ab" are compared.
 */
const conditions = {
  DOES_MATCH: "IsArray($aMatch)",
  DOES_NOT_MATCH: "Not IsArray($aMatch)",
  EQUALS: "StringCompare($sActual, $sExpected, 1) = 0",
  CONTAINS: '$sExpected == "" Or StringInStr($sActual, $sExpected, 1) > 0',
  STARTS_WITH: "StringCompare(StringLeft($sActual, StringLen($sExpected)), $sExpected, 1) = 0",
  ENDS_WITH: "StringCompare(StringRight($sActual, StringLen($sExpected)), $sExpected, 1) = 0",
  // Asked of single groups only, which have no tests here.
  IS_NULL: "False",
};

/**
 * Error 2 is handled before the condition: an invalid pattern yields no array either, and would
 * otherwise pass DOES_NOT_MATCH. `$iFailures` is global so that `Check` can raise it from within a
 * function, and the comparison at the end turns it into exit code 0 or 1. `$aMatch[0]` is the full
 * match, the one compared target that gets past the check for numbered groups.
 */
function generateTests(input: TestFileInput): string {
  return writeCode([
    "; Save as RegexTests.au3 and run with AutoIt3.exe /ErrorStdOut RegexTests.au3",
    "Global $iFailures = 0",
    assignAutoItString("sPattern", toAutoItPattern(input)),
    "",
    ...input.tests.map((_, index) => `Test${index + 1}($sPattern)`),
    "Exit ($iFailures > 0)",
    ...input.tests.flatMap((test, index) => [
      "",
      `Func Test${index + 1}($sPattern)`,
      [
        assignAutoItString("sName", getTestName(test, index + 1)),
        assignAutoItString("sInput", test.testString),
        "Local $aMatch = StringRegExp($sInput, $sPattern, 2)",
        "Local $iError = @error",
        "",
        "If $iError = 2 Then",
        ['Check(False, $sName & ": Invalid regex")', "Return"],
        "EndIf",
        "",
        ...when(
          test.target !== "regex",
          "If Not IsArray($aMatch) Then",
          ['Check(False, $sName & ": Expected a match")', "Return"],
          "EndIf",
          "",
          "Local $sActual = $aMatch[0]",
          assignAutoItString("sExpected", test.compareString),
          "",
        ),
        `Check(${conditions[test.criteria]}, $sName)`,
      ],
      "EndFunc",
    ]),
    "",
    "Func Check($bPassed, $sName)",
    [
      "If Not $bPassed Then",
      ["$iFailures += 1", 'ConsoleWrite("FAIL: " & $sName & @CRLF)'],
      "EndIf",
    ],
    "EndFunc",
  ]);
}

const replacement: ReplacementSyntax = {
  // A dollar sign before a number has no other form.
  writeText: (text) => (text.includes("$") ? null : doubleBackslashes(text)),
  // Group 3 becomes `${3}`, whose braces keep it apart from a digit that follows. Group 10 gives
  // null, for AutoIt reads a single digit here.
  writeReference: ({ number }) => (number > 9 ? null : `\${${number}}`),
  insertions: { "full-match": `\${0}` },
};

export const autoit: CodeLanguage = {
  reference: "https://www.autoitscript.com/autoit3/docs/functions/StringRegExp.htm",
  syntax: "autoit",
  getReader: () => ({ flavor: "pcre", knownFlags: "gimsxuUJX" }),
  program: { filename: "RegexExample.au3", generate: generateProgram },
  replacement,
  testFile: {
    filename: "RegexTests.au3",
    generate: generateTests,
    // One test with a number as its target is enough to refuse the whole file; tests of the full
    // match or of the pattern as such pass.
    getUnavailableReason: ({ tests }) =>
      tests.some(({ target }) => typeof target === "number")
        ? t(
            "Capture-group assertions are not supported for AutoIt. Its regex API does not distinguish unmatched groups from empty captures.",
          )
        : null,
  },
};
