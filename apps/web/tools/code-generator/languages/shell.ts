// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the shell writes its variables like this.
import { isPortable } from "@sievelab/regex-converter/portable-forms";
import type { ParseResult, Token } from "@sievelab/regex-parser";
import type { CodeLanguage, ProgramInput, ReplacementSyntax } from "../code-language.ts";
import { isPosix, mapFlags } from "../writing/flags.ts";
import { needsCharacters } from "../writing/needs-characters.ts";
import { escapeDelimiter, quoteShell } from "../writing/quote-text.ts";
import { removeFreeSpacing } from "../writing/remove-free-spacing.ts";
import { caseChanges } from "../writing/replacement-syntax.ts";
import { translateReplacement } from "../writing/translate-replacement.ts";
import { type CodeLines, when, writeCode } from "../writing/write-code.ts";

/** Why the tool cannot do what the editor does; the whole text is then this comment. */
type Refusal = `# ${string}`;

function refuseNul({ conversion, testStrings }: ProgramInput): Refusal | null {
  const texts = [
    conversion.source.regex,
    ...testStrings.flatMap(({ name, value }) => [name, value]),
  ];
  return texts.some((text) => text.includes("\0"))
    ? "# Shell arguments cannot contain NUL characters."
    : null;
}

/** Where no locale is set the tools read bytes, and in many others [a-z] takes é and [0-9] ½. */
const setLocale = [
  "# Read characters, also where no locale is set, as in a scheduled job.",
  "LC_ALL=$(locale -a 2>/dev/null | grep -ixEm1 '(C|en_US)\\.utf-?8') && export LC_ALL",
];

function dependsOnLocale(input: ProgramInput): boolean {
  const hasRanges = isPosix(input) && input.regex.includes("[");
  return hasRanges || needsCharacters(input.conversion.targetParse);
}

function writeScript(
  tool: "grep" | "sed",
  input: ProgramInput,
  head: CodeLines,
  body: CodeLines,
  functions: CodeLines = [],
): string {
  const { flags, testStrings } = input;
  return writeCode([
    "#!/usr/bin/env bash",
    ...head,
    flags.includes("s") && `# ${tool} has no direct equivalent for the dotall flag; it is omitted.`,
    !flags.includes("m") &&
      `# ${tool} processes input one line at a time, so non-multiline anchors may behave differently.`,
    ...when(dependsOnLocale(input), "", ...setLocale),
    "",
    "names=(",
    testStrings.map(({ name }) => quoteShell(name)),
    ")",
    "inputs=(",
    testStrings.map(({ value }) => quoteShell(value)),
    ")",
    "",
    ...functions,
    'for index in "${!inputs[@]}"; do',
    ["printf 'Input: %s\\n' \"${names[index]}\"", "", ...body],
    "done",
  ]);
}

/** On one line: grep takes each line for a pattern of its own. */
function toGrepPattern(input: ProgramInput): string {
  if (isPosix(input)) return input.regex;
  const { targetParse } = input.conversion;
  const regex = removeFreeSpacing(targetParse).replace(/\\?\n/g, "\\n");
  return getLetterVerb(targetParse, input.flags) + regex;
}

/** Beyond ASCII many versions of grep know no letters unless they are told to, and lose some to \S outside a class. */
function getLetterVerb({ source, tokens }: ParseResult, flags: string): string {
  if (flags.includes("u")) return /\\[bdsw]|\[:/i.test(source) ? "(*UCP)" : "";
  const losesLetters = tokens.some(
    ({ string, parent }) => /^\\[DSW]$/.test(string) && parent?.type !== "char-class",
  );
  return losesLetters ? "(*NO_JIT)" : "";
}

function generateGrep(input: ProgramInput): string {
  const refusal =
    refuseNul(input) ??
    (input.isSubstituting
      ? "# grep does not perform substitutions; use the sed generator instead."
      : null);
  if (refusal) return writeCode([refusal]);
  const options = [
    input.flavor === "posix_ere" && "-E",
    // Without it grep would read the pattern as a basic POSIX one.
    !isPosix(input) && "-P",
    ...mapFlags("grep", input.flags),
    "-b",
    "-o",
  ].filter(Boolean);
  return writeScript(
    "grep",
    input,
    [
      "# Save as regex-grep.sh and run: bash regex-grep.sh",
      "# grep -o reports nonempty full matches only.",
    ],
    [
      `matches=$(printf '%s' "\${inputs[index]}" | grep ${options.join(" ")} -- ${quoteShell(toGrepPattern(input))})`,
      "status=$?",
      "",
      'if ((status > 1)); then exit "$status"; fi',
      "",
      "match_count=0",
      "",
      'if [[ -n "$matches" ]]; then',
      [
        "while IFS= read -r match; do",
        [
          "start=${match%%:*}",
          "value=${match#*:}",
          'count_bytes "$value"',
          "end=$((start + byte_count))",
          "((match_count += 1))",
          "",
          "# Process this match here. value contains the full match; grep does not expose capture groups.",
          'printf \'Match %d: %s\\n\' "$match_count" "$value"',
          'printf \'  Range: %d-%d (bytes)\\n\' "$start" "$end"',
          ...when(!input.isGlobal, "", "break"),
        ],
        'done <<< "$matches"',
      ],
      "fi",
      "",
      "if ((match_count == 0)); then printf 'No nonempty matches.\\n'; fi",
    ],
    ["count_bytes() {", ["local LC_ALL=C", "byte_count=${#1}"], "}", ""],
  );
}

/** A slash, unless one stands in a character class: a backslash before it would be a member too. */
function pickDelimiter(pattern: string, replacement: string): string {
  // A class may begin with "]", and hold names in brackets of their own.
  if (!/\[\^?\]?(?:\[([:.=]).*?\1\]|[^\]])*\//s.test(pattern)) return "/";
  const used = pattern + replacement;
  return [...",|#%~!@;:="].find((delimiter) => !used.includes(delimiter)) ?? "/";
}

/** How sed writes the characters that it would read otherwise, or that end its command. */
const sedEscapes = new Map([
  ["\0", "\\x00"],
  ["\x07", "\\a"],
  ["\b", "\\x08"],
  ["\t", "\\t"],
  ["\n", "\\n"],
  ["\v", "\\v"],
  ["\f", "\\f"],
  ["\r", "\\r"],
  ["\x1b", "\\x1b"],
  ["&", "\\&"],
  ["\\", "\\\\"],
]);

const sedReplacement: ReplacementSyntax = {
  writeText: (text) =>
    Array.from(text, (character) => sedEscapes.get(character) ?? character).join(""),
  writeReference: ({ number, isByName }) => (isByName || number > 9 ? null : `\\${number}`),
  insertions: { "full-match": "&", ...caseChanges },
};

function generateSed(input: ProgramInput): string {
  const replacement = input.isSubstituting ? translateReplacement(input, sedReplacement) : null;
  const refusal =
    refuseNul(input) ??
    (input.isSubstituting
      ? null
      : "# sed supports substitution. Select substitution mode in the editor.");
  if (refusal || replacement === null) {
    return writeCode([
      refusal ?? "# This Boost.Regex replacement uses constructs that sed cannot represent.",
    ]);
  }
  const delimiter = pickDelimiter(input.regex, replacement);
  // Else it would replace the first match of each line, and not of the text.
  const end = input.isGlobal ? ";t" : ";T;:rest;n;brest";
  const parts = [
    "s",
    escapeDelimiter(input.regex, delimiter).replaceAll("\n", "\\n"),
    escapeDelimiter(replacement, delimiter),
    mapFlags("sed", input.flags).join("") + end,
  ];
  const command = input.flavor === "posix_bre" ? "sed" : "sed -E";
  return writeScript(
    "sed",
    input,
    ["# Requires GNU sed. Save as regex-sed.sh and run: bash regex-sed.sh"],
    [
      "# Supply one line for empty input; remove its added newline after substitution.",
      "# A trailing marker preserves newlines in the command output.",
      "result=$(",
      [
        `printf '%s' "\${inputs[index]:-$'\\n'}" | ${command} ${quoteShell(parts.join(delimiter))} || exit $?`,
        "printf '.'",
      ],
      ") || exit $?",
      "result=${result%.}",
      "",
      "if [[ -z \"${inputs[index]}\" ]]; then result=${result%$'\\n'}; fi",
      "",
      "# Process the substitution result here.",
      "printf 'Result: %s\\n' \"$result\"",
    ],
  );
}

/** Beside what all tools read, grep and sed know the edges of words by the same signs as the editor. */
function isRead(token: Token): boolean {
  return isPortable(token) || (token.type === "meta" && token.kind === "word-boundary");
}

/** On a single line the usual anchors will do. */
function isReadOnLine({ string }: Token): boolean {
  return string !== "\\z";
}

export const grep: CodeLanguage = {
  reference: "https://www.gnu.org/software/grep/manual/grep.html",
  syntax: "bash",
  getReader: (flavor) => {
    if (isPosix({ flavor })) return { flavor, isRead };
    const reader = { flavor: "pcre2", knownFlags: "gimsxu" } as const;
    return flavor === "pcre2" ? reader : { ...reader, isRead: isReadOnLine };
  },
  isTool: true,
  program: { filename: "regex-grep.sh", generate: generateGrep },
  testFile: null,
};

export const sed: CodeLanguage = {
  reference: "https://www.gnu.org/software/sed/manual/html_node/The-_0022s_0022-Command.html",
  syntax: "bash",
  getReader: (flavor) => ({
    flavor: isPosix({ flavor }) ? flavor : "posix_ere",
    featureFlags: { backreferences: true },
    isRead,
  }),
  isTool: true,
  program: { filename: "regex-sed.sh", generate: generateSed },
  testFile: null,
};
