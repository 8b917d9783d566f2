// biome-ignore-all lint/suspicious/noTemplateCurlyInString: Perl writes its variables like this.
import type { Token } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import type {
  CodeLanguage,
  PatternSource,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { leaveAscii, mapFlags } from "../writing/flags.ts";
import { ignoresCase, keepSharpS } from "../writing/keep-sharp-s.ts";
import { quotePerl } from "../writing/quote-text.ts";
import { caseChanges } from "../writing/replacement-syntax.ts";
import { getEndlessGroup } from "../writing/spare-stack.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { translateReplacement } from "../writing/translate-replacement.ts";
import { type CodeLines, when, writeCode } from "../writing/write-code.ts";

/**
 * The program and the test file share this check, so a pattern with the flag r is refused for
 * both. null means that code can be written, and a string is the reason to show instead.
 */
function getUnavailableReason({ flags }: PatternSource): string | null {
  return flags.includes("r")
    ? t("The r flag is not supported by Perl. Select another language.")
    : null;
}

/** Whether Perl reads a token of PCRE2's, which has learned nearly all of it from Perl, when it comes in a variable. */
function isRead(token: Token): boolean {
  const { kind, string } = token;
  switch (token.type) {
    case "text":
      // Perl handles \Q…\E while it reads a quoted literal, before the regex engine runs. Inside
      // the value of $pattern it would quote nothing.
      return kind !== "quoted-literals";
    case "group":
      // A condition that opens with a letter or an underscore, as in (?(name)…), is turned down,
      // since Perl wants <name> or 'name' there. (?(DEFINE) is the exception, and conditions on a
      // number pass.
      if (kind === "conditional")
        return !/^\(\?\([a-z_]/i.test(string) || string.endsWith("(DEFINE)");
      // Perl has no letters U and J for inline modifiers. They are searched for anywhere in the
      // text, so (?-U: is turned down as well. The same test serves the inline modifiers below.
      return kind !== "modifier" || !/[UJ]/.test(string);
    case "inline-modifier":
      return !/[UJ]/.test(string);
    case "unicode-property":
      // An X and two more letters, as in Xan or Xwd, name properties that PCRE2 adds itself.
      // Script codes of four letters, such as Xsux, pass.
      return !/^x[a-z]{2}$/i.test(token.name);
    case "verb":
      // Perl knows backtracking verbs such as (*SKIP), but not the settings that PCRE2 takes at
      // the start of a pattern, such as (*UTF).
      return !token.isStartVerb;
    default:
      return token.type !== "callout" && token.type !== "posix-word-boundary";
  }
}

/** Without the flag u the editor's classes hold ASCII only, and Perl's whatever the text makes of them. */
function writeFlags(flags: string, texts: readonly string[]): string {
  const letters = mapFlags("perl", flags).join("");
  // Under a, \w, \d, \s and the POSIX classes hold ASCII characters only, so \w does not match é.
  // It is added when the flag u is missing and leaveAscii answers true for the texts, so callers
  // must pass each text that the regex will meet.
  return flags.includes("u") || !leaveAscii(texts) ? letters : `${letters}a`;
}

/**
 * The program and the tests both take their pattern from here, so they run the same text. Ignoring
 * case, Perl lets ß match ss, two letters for one, so keepSharpS is applied in that case and not
 * otherwise.
 */
function quotePattern(source: { regex: string; flags: string }): string {
  return quotePerl(ignoresCase(source) ? keepSharpS(source.regex) : source.regex);
}

/** As it stands between the slashes of a substitution. */
const replacementSyntax: ReplacementSyntax = {
  // The slice takes off the quotes that quotePerl puts around the text, which needs exactly one
  // character at each end. A slash would end the substitution early, so a/b becomes a\x{2f}b.
  writeText: (text) => quotePerl(text).slice(1, -1).replaceAll("/", "\\x{2f}"),
  writeReference: ({ number, name, isByName }) => {
    // The braces keep the number apart from a digit after it: group 1 followed by the text 0 gives
    // ${1}0, while $10 would be group 10.
    if (!isByName) return `\${${number}}`;
    // The name stands as a bare key of the hash %+, so it must be a plain ASCII identifier. A
    // missing name counts as empty and gives null too, which says that the reference cannot be
    // written.
    return /^[A-Za-z_]\w*$/.test(name ?? "") ? `$+{${name}}` : null;
  },
  insertions: {
    "full-match": "${^MATCH}",
    "precedes-match": "${^PREMATCH}",
    "follows-match": "${^POSTMATCH}",
    // The variable of the program below.
    "input-string": "${str}",
    ...caseChanges,
  },
};

function replaceInText(input: ProgramInput): CodeLines {
  const replacement = translateReplacement(input, replacementSyntax);
  if (replacement === null) {
    // The generated program still runs in this case: it prints each input and leaves the
    // substitution out.
    return ["# This replacement uses constructs that this Perl example cannot represent."];
  }
  // With r the substitution returns a changed copy and leaves $str as it was, so the original text
  // stays available afterwards. A global replacement of [${1}] gives s/$regex/[${1}]/rg.
  return [
    `my $result = $str =~ s/$regex/${replacement}/r${input.isGlobal ? "g" : ""};`,
    "",
    "# Process the substitution result here.",
    'print "Result: $result\\n";',
  ];
}

/**
 * In a while condition the flag g goes on from the end of the previous match, so each pass finds
 * the next one. Without isGlobal an if takes its place, and the same body runs at most once.
 */
function listMatches(isGlobal: boolean): CodeLines {
  // $#+ is the number of groups, so a pattern without any loops over 1 .. 0, which is empty. Names
  // come from %- because it also lists groups that took no part, while %+ leaves those out and
  // gives undef for them.
  return [
    "my $match_count = 0;",
    "",
    isGlobal ? "while ($str =~ /$regex/g) {" : "if ($str =~ /$regex/) {",
    [
      "$match_count++;",
      "",
      "# Process this match here. ${^MATCH} is the full match; $1, $2, ... are captures.",
      'print "Match $match_count: ${^MATCH}\\n";',
      'print "  Range: $-[0]-$+[0] (characters)\\n";',
      "",
      "for my $group (1 .. $#+) {",
      [
        "my $value = defined $-[$group] && $-[$group] >= 0",
        ['? substr($str, $-[$group], $+[$group] - $-[$group]) : "<unmatched>";'],
        'print "  Group $group: $value\\n";',
      ],
      "}",
      "",
      "for my $group (sort keys %-) {",
      ['my $value = $+{$group} // "<unmatched>";', 'print "  Group $group: $value\\n";'],
      "}",
    ],
    "}",
    "",
    'print "No matches.\\n" if $match_count == 0;',
  ];
}

function generateProgram(input: ProgramInput): string {
  // The pattern reaches qr through $pattern, so a slash in it does not end the regex and a $ in it
  // is not taken for a Perl variable. The lines from replaceInText and listMatches read $str and
  // $regex, so those names must stay as they are declared here.
  return writeCode(
    [
      "# Save as regex_example.pl and run with Perl 5.22+: perl regex_example.pl",
      "use strict;",
      ...when(
        input.conversion.targetParse.tokens.some(getEndlessGroup),
        "# Says where a text is too long for the pattern.",
        "use warnings 'regexp';",
      ),
      "binmode STDOUT, ':encoding(UTF-8)';",
      "",
      `my $pattern = ${quotePattern(input)};`,
      // With p the program can read the whole match.
      `my $regex = qr/$pattern/${writeFlags(
        input.flags,
        input.testStrings.map(({ value }) => value),
      )}p;`,
      "my @test_strings = (",
      input.testStrings.map(({ name, value }) => `[${quotePerl(name)}, ${quotePerl(value)}],`),
      ");",
      "",
      "for my $test (@test_strings) {",
      [
        "my ($name, $str) = @$test;",
        'print "Input: $name\\n";',
        "",
        ...(input.isSubstituting ? replaceInText(input) : listMatches(input.isGlobal)),
      ],
      "}",
    ],
    2,
  );
}

/**
 * The assertions read variables that each subtest of generateTests declares: $matched for the
 * first two, $actual for the rest.
 */
const testWords: TestWords = {
  quote: quotePerl,
  DOES_MATCH: () => 'ok($matched, "Expected a match");',
  DOES_NOT_MATCH: () => 'ok(!$matched, "Expected no match");',
  IS_NULL: () => 'ok(!defined($actual), "Expected an absent capture");',
  EQUALS: (expected) => `is($actual, ${expected}, "Equals");`,
  // index returns -1 when the text is not found and 0 when it stands at the start. An empty
  // expected text is found at 0, so it passes here and in STARTS_WITH.
  CONTAINS: (expected) => `ok(index($actual, ${expected}) >= 0, "Contains");`,
  STARTS_WITH: (expected) => `ok(index($actual, ${expected}) == 0, "Starts with");`,
  // The lengths are compared first because a shorter $actual would give substr a negative offset,
  // which Perl counts from the end. For b against ab that offset would be -1.
  ENDS_WITH: (expected) =>
    `ok(length($actual) >= length(${expected}) && substr($actual, length($actual) - length(${expected})) eq ${expected}, "Ends with");`,
};

function generateTests({ tests, ...pattern }: TestFileInput): string {
  // @- and @+ describe the last successful match, so a subtest returns before it reads them if its
  // own match failed. The check for a defined $actual comes before the comparison for a similar
  // reason: the text functions need a value.
  return writeCode(
    [
      "# Save as regex.t and run with Perl 5.22+: prove -v regex.t",
      "use strict;",
      "use warnings;",
      "use Test::More;",
      "",
      `my $pattern = ${quotePattern(pattern)};`,
      `my $regex = qr/$pattern/${writeFlags(
        pattern.flags,
        tests.map(({ testString }) => testString),
      )};`,
      ...writeTests(tests, testWords, ({ name, text, group, assertion, ...test }) => [
        "",
        `subtest ${name} => sub {`,
        [
          `my $input = ${text};`,
          "my $matched = $input =~ $regex;",
          "",
          ...when(
            test.isGrouped,
            'ok($matched, "Expected a match");',
            "return unless $matched;",
            "",
            `my $actual = defined($-[${group}]) && $-[${group}] >= 0`,
            [`? substr($input, $-[${group}], $+[${group}] - $-[${group}]) : undef;`],
            "",
          ),
          ...when(
            test.isCompared,
            'ok(defined($actual), "Expected a participating capture");',
            "return unless defined($actual);",
          ),
          assertion,
          "done_testing();",
        ],
        "};",
      ]),
      "",
      "done_testing();",
    ],
    2,
  );
}

/**
 * No replacement syntax is given here, unlike for the other languages, because replaceInText
 * translates the replacement itself while it writes the program.
 */
export const perl: CodeLanguage = {
  reference: "https://perldoc.perl.org/perlre",
  syntax: "perl",
  getReader: () => ({ flavor: "pcre2", knownFlags: "gimsxunJ", unicodeFlag: "u", isRead }),
  program: { filename: "regex_example.pl", generate: generateProgram, getUnavailableReason },
  testFile: {
    filename: "regex.t",
    framework: { name: "Test::More", url: "https://perldoc.perl.org/Test::More" },
    generate: generateTests,
    getUnavailableReason,
  },
};
