/*
 * Lists the flags of all flavors as reference entries, one for each meaning and not one for each
 * letter. The same letter therefore returns with other flavors: `u` has five entries, and `U`
 * means Unicode classes in Java but ungreedy matching in PCRE, Go and Rust. Within this list a
 * letter and a flavor together lead to a single entry, so a flavor added to one entry must not
 * already stand in another with the same token. The list joins the other topics in the category
 * table, where its entries also count among all tokens.
 */
import { everyFlavor, type QuickrefEntry } from "./entry.ts";

/**
 * Keeps backslashes as typed: raw`\d+ km` is the six characters of the pattern, whereas an
 * ordinary string would drop the backslash and look for the letter d. Descriptions are ordinary
 * strings and double the backslash instead, as in `\\w`. Test strings are ordinary as well, so
 * that `\n` in them becomes a real line break, which the examples of `m` and `s` depend on. A
 * description split over several lines is joined into one catalog key, so the blank at the end of
 * a part belongs to the key.
 */
const { raw } = String;

/**
 * The marks in a test string must agree with its pattern and flags. With `gA`, the text "42 and 7"
 * gives 4 and then 2; the blank after them stops the search, so 7 stays unmarked. With `U`, `<.+>`
 * ends at the first `>` and marks only `<b>`. With `v` but no `g`, "a string" gives just "str":
 * the vowels a and i are taken out of the class, and "ng" would be a second match. With `J`, both
 * groups are called n but keep the numbers 1 and 2, so 10 and 12 are marked with these.
 */
export const flags: readonly QuickrefEntry[] = [
  {
    token: "g",
    title: "Global",
    description: "Finds every match, not only the first.",
    example: { regex: "an", flags: "g", testString: "b«an»«an»a" },
    keywords: "global all every repeated findall",
    flavors: everyFlavor,
  },
  {
    token: "m",
    title: "Multiline",
    description: "Lets `^` and `$` match at the start and end of every line.",
    example: { regex: "^b", flags: "m", testString: "a\n«b»" },
    keywords: "multiline multi line lines each anchors",
    flavors: everyFlavor,
  },
  {
    token: "d",
    title: "Unix lines",
    description: "Lets only a line feed end a line, not a carriage return.",
    keywords: "unix lines linefeed newlines",
    flavors: ["java"],
  },
  {
    token: "c",
    title: "Canonical equivalence",
    description:
      "Ignores how a character is put together: é may be one character or an e with an " +
      "accent. Your code sets it as CANON_EQ; it cannot be chosen here.",
    keywords: "canonical equivalence accents normalization",
    flavors: ["java"],
  },
  {
    token: "i",
    title: "Case insensitive",
    description: "Ignores the difference between small and capital letters.",
    example: { regex: "yes", flags: "gi", testString: "«Yes», «yes», «YES»!" },
    keywords:
      "ignore case insensitive caseless upper lower uppercase lowercase capital capitals small",
    flavors: everyFlavor,
  },
  {
    token: "x",
    title: "Free spacing",
    description:
      "Ignores spaces and line breaks in the pattern, and comments from `#` to the end of a line.",
    example: { regex: raw`\d+ km`, flags: "x", testString: "«12km»" },
    keywords: "extended verbose comments hash ignores whitespaces spaces readable formatting",
    flavors: ["pcre", "pcre2", "python", "java", "dotnet", "rust"],
  },
  {
    token: "s",
    title: "Single line",
    description: "Lets `.` match a line break too.",
    example: { regex: "a.*d", flags: "s", testString: "«a\nb\nc d»" },
    keywords: "dotall dot singleline single newline newlines across",
    flavors: everyFlavor,
  },
  {
    token: "u",
    title: "Unicode classes",
    description:
      "Reads whole characters beyond ASCII, and lets `\\w`, `\\d`, `\\s` and `\\b` know the " +
      "letters, digits and spaces of all scripts.",
    example: { regex: raw`\w+`, flags: "u", testString: "«café»" },
    keywords: "unicode utf accents accented international",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "U",
    title: "Unicode classes",
    description:
      "Lets `\\w`, `\\d`, `\\s` and `\\b` know the letters, digits and spaces of all scripts.",
    example: { regex: raw`\w+`, flags: "U", testString: "«café»" },
    keywords: "unicode utf accents accented international",
    flavors: ["java"],
  },
  {
    token: "X",
    title: "Extra strict escapes",
    description:
      "Makes a backslash before a letter without a special meaning an error, as in `\\j`. " +
      "PCRE2 always does, without a flag.",
    example: { regex: raw`1\-2`, flags: "X", testString: "«1-2»" },
    keywords: "extra strict escapes errors",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "U",
    title: "Ungreedy",
    description: "Lets quantifiers take as little as they can; a `?` after one makes it greedy.",
    example: { regex: "<.+>", flags: "U", testString: "«<b>»bold</b>" },
    keywords: "ungreedy lazy nongreedy quantifiers swap shortest",
    flavors: ["pcre", "pcre2", "golang", "rust"],
  },
  {
    token: "A",
    title: "Anchored",
    description: "Matches only where the search begins: at the start, then after the last match.",
    example: { regex: raw`\d`, flags: "gA", testString: "«4»«2» and 7" },
    keywords: "anchored sticky contiguous",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "J",
    title: "Duplicate group names",
    description: "Lets several groups have the same name.",
    example: { regex: raw`(?<n>\d+)-(?<n>\d+)`, flags: "J", testString: "from «1|10»«-»«2|12» on" },
    keywords: "duplicate names same groups",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "y",
    title: "Sticky",
    description: [
      "Matches only where the search begins: at the start, then after the last match.",
      "In code, `lastIndex` says where that is.",
    ],
    example: { regex: raw`\d`, flags: "gy", testString: "«4»«2» and 7" },
    keywords: "sticky anchored lastindex",
    flavors: ["javascript"],
  },
  {
    token: "d",
    title: "Indices",
    description:
      "Also tells your code where each group starts and ends. The matches stay the same.",
    example: { regex: "cat", flags: "d", testString: "a «cat»" },
    keywords: "indices positions offsets groups",
    flavors: ["javascript"],
  },
  {
    token: "v",
    title: "Unicode sets",
    description: "Works like `u`, and allows classes within classes, joined by `&&` or `--`.",
    example: { regex: "[[a-z]--[aeiou]]+", flags: "v", testString: "a «str»ing" },
    keywords: "unicode sets unicodesets classes intersection subtraction",
    flavors: ["javascript"],
  },
  {
    token: "u",
    title: "Unicode",
    description: "Reads whole characters beyond ASCII, and allows `\\p{...}` and `\\u{...}`.",
    example: { regex: "^.$", flags: "u", testString: "«😀»" },
    keywords: "unicode utf emoji properties surrogates",
    flavors: ["javascript"],
  },
  {
    token: "u",
    title: "Unicode case",
    description: "Lets `i` know the capitals of all scripts, not only A to Z.",
    example: { regex: "(?i)É", flags: "u", testString: "caf«é»" },
    keywords: "unicode case capitals accents",
    flavors: ["java"],
  },
  {
    token: "u",
    title: "Unicode",
    description: [
      "Lets `\\w`, `\\d`, `\\s` and `\\b` know the letters, digits and spaces of all scripts.",
      "This is the default, unless the flag `/a` is set.",
    ],
    example: { regex: raw`\w+`, flags: "u", testString: "«café»" },
    keywords: "unicode utf accents accented international",
    flavors: ["python"],
  },
  {
    token: "u",
    title: "Unicode support",
    description:
      "Reads whole characters and knows all scripts. Rust has it on by default; without it, " +
      "a pattern that could match half a character is an error.",
    keywords: "unicode utf bytes",
    flavors: ["rust"],
  },
  {
    token: "R",
    title: "CRLF mode",
    description: "Lets `\\r\\n` end a line as well, and keeps `.` from matching `\\r`.",
    keywords: "crlf windows lines carriage",
    flavors: ["rust"],
  },
  {
    token: "a",
    title: "ASCII only",
    description: [
      "Lets `\\w`, `\\d`, `\\s` and `\\b` know only ASCII.",
      "Letters with an accent are then no word characters.",
    ],
    example: { regex: raw`\w+`, flags: "a", testString: "«caf»é" },
    keywords: "ascii english unaccented",
    flavors: ["python"],
  },
  {
    token: "n",
    title: "No auto capture",
    description: "Lets only named groups capture: `(...)` then works like `(?:...)`.",
    keywords: "explicit capture named groups parentheses",
    flavors: ["pcre2", "dotnet"],
  },
  {
    token: "a",
    title: "ASCII restrictions",
    description:
      "Keeps `\\d`, `\\s`, `\\w` and the POSIX classes to ASCII, also with `u`. Write `(?a)` " +
      "in the pattern.",
    keywords: "ascii restrict shorthands posix",
    flavors: ["pcre2"],
  },
  {
    token: "aD",
    title: "ASCII digits",
    description: "Keeps `\\d` to 0 to 9, also with `u`. Write `(?aD)` in the pattern.",
    keywords: "ascii restrict digits",
    flavors: ["pcre2"],
  },
  {
    token: "aS",
    title: "ASCII whitespace",
    description: "Keeps `\\s` to ASCII, also with `u`. Write `(?aS)` in the pattern.",
    keywords: "ascii restrict whitespaces",
    flavors: ["pcre2"],
  },
  {
    token: "aW",
    title: "ASCII words",
    description: "Keeps `\\w` and `\\b` to ASCII, also with `u`. Write `(?aW)` in the pattern.",
    keywords: "ascii restrict words",
    flavors: ["pcre2"],
  },
  {
    token: "aP",
    title: "ASCII POSIX classes",
    description:
      "Keeps classes like `[[:alpha:]]` to ASCII, also with `u`. Write `(?aP)` in the pattern.",
    keywords: "ascii restrict posix classes",
    flavors: ["pcre2"],
  },
  {
    token: "aT",
    title: "ASCII POSIX digits",
    description:
      "Keeps `[[:digit:]]` and `[[:xdigit:]]` to ASCII, also with `u`. Write `(?aT)` in the " +
      "pattern.",
    keywords: "ascii restrict posix digits",
    flavors: ["pcre2"],
  },
  {
    token: "r",
    title: "Restricted case",
    description:
      "Keeps `i` from matching an ASCII letter with one beyond ASCII, such as k with the " +
      "sign for kelvin.",
    keywords: "restricted caseless case ascii",
    flavors: ["pcre2"],
  },
  {
    token: "xx",
    title: "Free spacing in classes",
    description:
      "Works like `x`, and also ignores spaces and tabs within brackets, as in `[a b]`. " +
      "Write `(?xx)` in the pattern.",
    keywords: "extended more ignores whitespaces spaces classes",
    flavors: ["pcre2"],
  },
];
