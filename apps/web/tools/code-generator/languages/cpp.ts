/*
 * Writes C++ programs and test files for a pattern, once for Boost.Regex with ICU and once for
 * `std::regex`. The frame of each kind of file is shared, and the parts that depend on the library
 * are filled in. The exported records rewrite the pattern before they hand it to a generator:
 * Boost gets its own spelling of Unicode categories, the standard library gets closing brackets
 * without a backslash. Each record also tells which flavor its library reads, which tokens of it
 * are read alike, and how a replacement is written.
 */
import { isPortable } from "@sievelab/regex-converter/portable-forms";
import { parseRegex, type Token } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { getRegexParserOptions } from "../../../engines/index.ts";
import type {
  CodeLanguage,
  PatternSource,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { getBoostMatchFlags, getCppSyntaxOptions, isPosix } from "../writing/flags.ts";
import { quoteCpp } from "../writing/quote-text.ts";
import { caseChanges, doubleDollars, escapeDollars } from "../writing/replacement-syntax.ts";
import { rewriteTokens } from "../writing/rewrite-tokens.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { type CodeLines, when, writeCode } from "../writing/write-code.ts";

/** The two programs differ in their library and in how they search and replace. */
interface CppProgram {
  /**
   * Stands before the shared includes, so the notes on how to compile open the file.
   */
  head: CodeLines;
  /** Declares what the searches need, after the texts. */
  preparation: CodeLines;
  /** Leaves the text in `result`. */
  replacement: CodeLines;
  /** Declares `iterator` and `end`. */
  search: CodeLines;
}

/**
 * The frame and the fragments share variable names. The fragments may use `pattern`, `input` and
 * `substitution`, and must leave `result`, or `iterator` and `end`, for the lines that follow
 * them. The preparation stands outside the loop, so the expression is compiled once for all test
 * strings. The loop's structured binding needs C++17, as the compile commands ask.
 */
function writeProgram(program: CppProgram, input: ProgramInput): string {
  return writeCode([
    ...program.head,
    "#include <iostream>",
    "#include <string>",
    "#include <utility>",
    "#include <vector>",
    "",
    "int main() {",
    [
      `const std::string pattern = ${quoteCpp(input.regex)};`,
      "const std::vector<std::pair<std::string, std::string>> testStrings = {",
      input.testStrings.map(({ name, value }) => `{${quoteCpp(name)}, ${quoteCpp(value)}},`),
      "};",
      input.isSubstituting && `const std::string substitution = ${quoteCpp(input.substString)};`,
      ...program.preparation,
      "",
      "for (const auto& [name, input] : testStrings) {",
      [
        `std::cout << "Input: " << name << '\\n';`,
        "",
        ...when(
          input.isSubstituting,
          ...program.replacement,
          "",
          "// Process the substitution result here.",
          `std::cout << "Result: " << result << '\\n';`,
        ),
        ...when(!input.isSubstituting, ...program.search, ...listMatches(input.isGlobal)),
      ],
      "}",
    ],
    "}",
  ]);
}

/**
 * Serves both libraries, whose iterators and matches share these members. Positions count bytes
 * because the search runs over a `std::string`. `matched` tells a group that took no part from one
 * that captured an empty text. Without the global flag the loop breaks after the first match; the
 * count is 1 by then, so the last line stays quiet.
 */
function listMatches(isGlobal: boolean): CodeLines {
  return [
    "std::size_t matchCount = 0;",
    "",
    "for (; iterator != end; ++iterator) {",
    [
      "const auto& match = *iterator;",
      "++matchCount;",
      "",
      "// Process this match here. match[0] is the full match; match[1], ... are captures.",
      `std::cout << "Match " << matchCount << ": " << match[0].str() << '\\n';`,
      'std::cout << "  Range: " << match.position() << "-" << match.position() + match.length() << " (bytes)\\n";',
      "",
      "for (std::size_t group = 1; group < match.size(); ++group) {",
      [
        `std::cout << "  Group " << group << ": " << (match[group].matched ? match[group].str() : "<unmatched>") << '\\n';`,
      ],
      "}",
      ...when(!isGlobal, "", "break;"),
    ],
    "}",
    "",
    'if (matchCount == 0) std::cout << "No matches.\\n";',
  ];
}

function generateBoostProgram(input: ProgramInput): string {
  // The `push` below alters the array that the helper returns, so that has to be a new one for
  // each call.
  const matchFlags = getBoostMatchFlags(input);
  // A search needs no such flag, since its loop ends with `break` instead.
  if (input.isSubstituting && !input.isGlobal) {
    matchFlags.push("boost::regex_constants::format_first_only");
  }
  return writeProgram(
    {
      head: [
        "// Save as regex_example.cpp.",
        "// Requires Boost.Regex built with ICU support and pkg-config.",
        "// Compile as UTF-8: c++ -std=c++17 regex_example.cpp -o example -lboost_regex $(pkg-config --cflags --libs icu-i18n)",
        "// Run: ./example",
        "#include <boost/regex/icu.hpp>",
      ],
      preparation: [
        `const auto expression = boost::make_u32regex(pattern, ${getCppSyntaxOptions("boost", input)});`,
        `const boost::regex_constants::match_flag_type flags = ${matchFlags.join(" | ")};`,
      ],
      replacement: [
        "const std::string result = boost::u32regex_replace(input, expression, substitution, flags);",
      ],
      search: [
        "auto iterator = boost::make_u32regex_iterator(input, expression, flags);",
        "const boost::u32regex_iterator<std::string::const_iterator> end;",
      ],
    },
    input,
  );
}

function generateStandardProgram(input: ProgramInput): string {
  // Fills the gap in the first comment of the program: "Uses std::regex POSIX pattern syntax and
  // ECMAScript replacement syntax", or "ECMAScript pattern and replacement syntax".
  const syntax = isPosix(input) ? "POSIX pattern syntax and ECMAScript" : "ECMAScript pattern and";
  const formatFlags = ["std::regex_constants::format_default"];
  // Looks at the converted pattern, not at the one typed. `a+` has no upper bound and brings the
  // warning about the stack; `a{2,5}` ends at 5 and does not.
  const isEndless = input.conversion.targetParse.tokens.some(
    (token) => token.type === "quantifier" && token.to === Infinity,
  );
  // No check for substituting is needed: these flags are written in the replacement part alone,
  // which a searching program leaves out.
  if (!input.isGlobal) formatFlags.push("std::regex_constants::format_first_only");
  return writeProgram(
    {
      head: [
        `// Uses std::regex ${syntax} replacement syntax.`,
        input.flags.includes("m") &&
          (isPosix(input)
            ? "// The multiline flag has no portable POSIX std::regex equivalent and is omitted."
            : "// The multiline option requires C++17 or newer."),
        input.flags.includes("s") &&
          "// The dotall flag has no portable std::regex equivalent and is omitted.",
        isEndless &&
          "// It needs stack for each character: a match of some 30,000 can crash the program.",
        "// Save as regex_example.cpp.",
        "// Compile as UTF-8: c++ -std=c++17 regex_example.cpp -o example",
        "// Run: ./example",
        "#include <regex>",
      ],
      preparation: [`const std::regex expression(pattern, ${getCppSyntaxOptions("std", input)});`],
      replacement: [
        `const auto formatFlags = ${formatFlags.join(" | ")};`,
        "const std::string result = std::regex_replace(input, expression, substitution, formatFlags);",
      ],
      search: [
        "std::sregex_iterator iterator(input.cbegin(), input.cend(), expression);",
        "const std::sregex_iterator end;",
      ],
    },
    input,
  );
}

/**
 * The expressions name variables that `writeTestFile` declares: `matched` in each test,
 * `participated` for tests of a group, `actual` and `expected` for comparisons.
 */
const testWords: TestWords = {
  quote: quoteCpp,
  DOES_MATCH: () => "matched",
  DOES_NOT_MATCH: () => "!matched",
  IS_NULL: () => "!participated",
  EQUALS: () => "actual == expected",
  // An empty expected text is found at position 0, so it passes.
  CONTAINS: () => "actual.find(expected) != std::string::npos",
  // No check of the length is needed: `compare` cuts the count to what is there, so "a" against
  // "ab" is simply unequal.
  STARTS_WITH: () => "actual.compare(0, expected.size(), expected) == 0",
  // The size is checked first because the subtraction is unsigned: with "a" against "ab" it would
  // wrap round, and `compare` would throw for a start beyond the end. For "abc" and "bc" it
  // compares from 1.
  ENDS_WITH: () =>
    "actual.size() >= expected.size() && actual.compare(actual.size() - expected.size(), expected.size(), expected) == 0",
};

/**
 * Each test searches for the first match. `check` throws at the first condition that fails, which
 * skips the rest of that test, so no group is read without a match; `run` catches this, counts it
 * and lets the next test go on. The subject is a named string because `match` keeps iterators into
 * it. A compared test uses `participated`, so it has to be a grouped one too. The expression is
 * built outside `run`, so an error there ends the program instead of counting as a failed test.
 */
function writeTestFile(library: "boost" | "std", input: TestFileInput): string {
  const isBoost = library === "boost";
  const syntaxOptions = getCppSyntaxOptions(library, input);
  const search = isBoost
    ? `boost::u32regex_search(input, match, pattern, ${getBoostMatchFlags(input).join(" | ")})`
    : "std::regex_search(input, match, pattern)";
  return writeCode([
    isBoost
      ? "// Compile as UTF-8 with C++17. Link Boost.Regex built with ICU support, and ICU."
      : "// Save as regex_test.cpp. Run: c++ -std=c++17 regex_test.cpp -o regex_test && ./regex_test",
    isBoost ? "#include <boost/regex/icu.hpp>" : "#include <regex>",
    "#include <iostream>",
    "#include <stdexcept>",
    "#include <string>",
    "",
    "int main() {",
    [
      `const std::string pattern_text = ${quoteCpp(input.regex)};`,
      isBoost
        ? `const auto pattern = boost::make_u32regex(pattern_text, ${syntaxOptions});`
        : `const std::regex pattern(pattern_text, ${syntaxOptions});`,
      "int failures = 0;",
      "",
      "const auto check = [](bool passed, const char* message) {",
      ["if (!passed) throw std::runtime_error(message);"],
      "};",
      "",
      "const auto run = [&](const std::string& name, const auto& test) {",
      [
        "try { test(); }",
        "catch (const std::exception& error) {",
        ["++failures;", `std::cerr << name << ": " << error.what() << '\\n';`],
        "}",
      ],
      "};",
      ...writeTests(input.tests, testWords, ({ test, name, text, group, expected, ...parts }) => [
        "",
        `run(${name}, [&] {`,
        [
          `const std::string input = ${text};`,
          `${library}::smatch match;`,
          `const bool matched = ${search};`,
          ...when(
            parts.isGrouped,
            "",
            'check(matched, "Expected a match");',
            `const bool participated = ${group} < match.size() && match[${group}].matched;`,
          ),
          ...when(
            parts.isCompared,
            'check(participated, "Expected a participating capture");',
            `const std::string actual = match[${group}].str();`,
            `const std::string expected = ${expected};`,
          ),
          "",
          `check(${parts.assertion}, "${test.criteria}");`,
        ],
        "});",
      ]),
      "",
      "return failures == 0 ? 0 : 1;",
    ],
    "}",
  ]);
}

/**
 * Guards the test file only; a program is written all the same, and its opening comments name a
 * flag `m` or `s` that is omitted. Flags "gi" pass and "gs" do not, while `m` is refused for the
 * POSIX flavors alone.
 */
function getUnsupportedFlagsReason(input: PatternSource): string | null {
  const isUnsupported = /[sx]/.test(input.flags) || (input.flags.includes("m") && isPosix(input));
  return isUnsupported
    ? t(
        "These regex flags are not supported by std::regex. Select C++ (Boost) or another language.",
      )
    : null;
}

/** The standard library keeps to the standard, which knows no edges of words. */
function isReadAsPosix(token: Token): boolean {
  return isPortable(token) && token.kind !== "word-boundary";
}

/** It also stops at a backslash before a closing bracket, which the editor may ask for. */
function bareBrackets<Input extends PatternSource>(input: Input): Input {
  if (!isPosix(input)) return input;
  const { tokens } = parseRegex(input.regex, getRegexParserOptions(input));
  // `\]` becomes `]` and `\}` becomes `}`. The test covers the whole token, so a longer one that
  // merely contains these characters is left alone, as `undefined` asks.
  return rewriteTokens(input, tokens, ({ string }) =>
    /^\\[\]}]$/.test(string) ? string.slice(1) : undefined,
  );
}

/** Whether the standard library reads a token of JavaScript's: it knows the language as it was in its youth. */
function isReadByStandard({ type, kind, string, stateData }: Token): boolean {
  switch (type) {
    case "group":
      // Capturing and plain groups and lookaheads belong to the third edition of ECMAScript, on
      // which `std::regex` is built; these four kinds came later.
      return ![
        "named-capturing",
        "positive-lookbehind",
        "negative-lookbehind",
        "modifier",
      ].includes(kind);
    case "backreference":
      return kind === "numeric";
    case "meta":
      // A dot is fine unless flag `s` is in force at that place, for `std::regex` has no option
      // that lets a dot match line ends.
      return string !== "." || !stateData.flags.current.includes("s");
    case "char-class-modifier":
      return false;
    case "text-escape":
      return !/^\\(?:u\{|[1-9])/.test(string);
    case "unicode-property":
      return false;
    default:
      return true;
  }
}

/** Whether Boost, with the letters and classes of ICU, reads a token of PCRE2's as PCRE2 does with flag u. */
function isReadByBoost(token: Token): boolean {
  const { type, kind, string } = token;
  switch (type) {
    case "group":
      // The opening token has already been judged, so its closing one needs no second verdict.
      if (token.isClosing) return true;
      // `(?i-s:` passes; `(?^i:`, which first resets the flags, does not.
      if (kind === "modifier") return /^\(\?[imsx-]+:$/.test(string);
      // A condition that begins with a letter, as in `(?(word)`, is refused, with DEFINE as the
      // exception. `(?(1)` and `(?(<word>)` pass.
      if (kind === "conditional")
        return !/^\(\?\([a-z]/i.test(string) || string.endsWith("(DEFINE)");
      if (kind === "positive-lookbehind" || kind === "negative-lookbehind") {
        // Boost needs a lookbehind of fixed length. Children of lengths 2 and 2 leave one entry in
        // the set and pass; 1 and 2 leave two and fail. An unknown length fails even alone, and a
        // lookbehind without children passes.
        const lengths = new Set(token.children?.map(({ matchLength }) => matchLength));
        return lengths.size < 2 && !lengths.has(undefined);
      }
      // `(?<word>` passes, but Python's spelling `(?P<word>` does not; the same goes for
      // `(?P=word)` below.
      return !string.startsWith("(?P");
    case "inline-modifier":
      return /^\(\?[imsx-]+\)$/.test(string);
    case "backreference":
      return !string.startsWith("(?P");
    case "subroutine":
      // Lets `(?1)`, `(?R)` and `(?&word)` through, but neither `(?P>word)` nor forms that begin
      // with a backslash, such as `\g<1>`.
      return /^\(\?[^P]/.test(string);
    case "unicode-property":
      // Takes `Any` and general categories of one or two letters, such as `L` or `Lu`; the name of
      // a script, such as `Greek`, is refused.
      return /^(?:any|[clmnpsz][a-z]?)$/i.test(token.name);
    case "posix-class":
      return token.posixClass !== "punct";
    case "text-escape":
      return !/^\\[1-9oN]/.test(string);
    case "meta":
      return string !== "\\N";
    case "quantifier":
      // `{,3}` is refused, while `{0,3}`, which means the same, passes.
      return !string.startsWith("{,");
    case "verb":
      // Verbs that have to open the pattern, such as `(*UTF)`, are refused; the others pass.
      return !token.isStartVerb;
    // Token types not listed above count as read alike, callouts excepted, so a new type passes
    // until it gets a case of its own.
    default:
      return type !== "callout";
  }
}

/** It has the Unicode categories among its named classes. */
function writeCategories<Input extends PatternSource>(input: Input): Input {
  // The result may no longer be valid PCRE2, so this has to be the last step that parses the
  // pattern as such.
  if (isPosix(input)) return input;
  const { tokens } = parseRegex(input.regex, getRegexParserOptions(input));
  return rewriteTokens(input, tokens, (token) => {
    if (token.type !== "unicode-property") return undefined;
    const { name, negated, stateData } = token;
    // A single letter stands for a whole family of categories, which Boost writes with a star:
    // `\pl` becomes `\p{L*}`, while `\p{Lu}` keeps its name.
    const category = name.length > 1 ? name : `${name.toUpperCase()}*`;
    // Inside a character class the named form is used: `[\P{Lu}]` becomes `[[:^Lu:]]`, and
    // `\P{Lu}` outside stays as it is.
    return stateData.context.charClassDepth > 0
      ? `[:${negated ? "^" : ""}${category}:]`
      : `\\${negated ? "P" : "p"}{${category}}`;
  });
}

const boostReplacement: ReplacementSyntax = {
  readsAsTyped: (flavor) => isPosix({ flavor }),
  // Dollar signs are escaped first, so `escapeDollars` does not get to see the backslash that the
  // null character brings in.
  writeText: (text) => escapeDollars(text).replaceAll("\0", "\\x00"),
  // The braces end the number: group 1 before the text "0" gives `${1}0`, which cannot be taken
  // for group 10.
  writeReference: ({ number }) => `\${${number}}`,
  insertions: { "full-match": "$&", "follows-match": "$'", ...caseChanges },
};

/**
 * Group 7 is written `$07`, so a "5" after it gives `$075`, still group 7 and then the digit.
 * Group 100 does not fit and gives null. Changes of case are not offered, unlike for Boost.
 */
const standardReplacement: ReplacementSyntax = {
  writeText: doubleDollars,
  // It takes two digits wherever they stand.
  writeReference: ({ number }) => (number > 99 ? null : `$${String(number).padStart(2, "0")}`),
  insertions: { "full-match": "$&", "follows-match": "$'" },
};

export const boost: CodeLanguage = {
  reference: "https://www.boost.org/doc/libs/release/libs/regex/doc/html/index.html",
  syntax: "cpp",
  // A POSIX pattern keeps its flavor; any other is to be read as PCRE2 with flag `u`, the terms on
  // which `isReadByBoost` judges tokens.
  getReader: (flavor) =>
    isPosix({ flavor })
      ? { flavor }
      : { flavor: "pcre2", knownFlags: "gimsxu", isRead: isReadByBoost, ownFlag: "u" },
  program: {
    filename: "regex_example.cpp",
    generate: (input) => generateBoostProgram(writeCategories(input)),
  },
  replacement: boostReplacement,
  testFile: {
    filename: "regex_test.cpp",
    generate: (input) => writeTestFile("boost", writeCategories(input)),
  },
};

export const standardCpp: CodeLanguage = {
  reference: "https://en.cppreference.com/w/cpp/regex",
  syntax: "cpp",
  // A POSIX pattern keeps its flavor, though with fewer tokens accepted; any other goes by way of
  // JavaScript, the default grammar of `std::regex`.
  getReader: (flavor) =>
    isPosix({ flavor })
      ? { flavor, isRead: isReadAsPosix }
      : { flavor: "javascript", isRead: isReadByStandard },
  program: {
    filename: "regex_example.cpp",
    generate: (input) => generateStandardProgram(bareBrackets(input)),
  },
  replacement: standardReplacement,
  testFile: {
    filename: "regex_test.cpp",
    generate: (input) => writeTestFile("std", bareBrackets(input)),
    getUnavailableReason: getUnsupportedFlagsReason,
  },
};
