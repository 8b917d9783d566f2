/*
 * Holds the entries for settings written before a pattern: Unicode mode, line ends, empty matches,
 * limits and optimizations. It is plain data in which related entries share a title, so the token
 * tells them apart. Several texts speak of the library used "here": the UTF8, UTF16 and UTF32
 * entries rest on its 16-bit units, and NO_JIT on its never making machine code. If that library
 * changes, these texts must change together. The token \R also has an entry in meta-sequences.ts
 * for the same flavors under another title, so token and flavor together do not identify an entry
 * across the lists.
 */
import type { QuickrefEntry } from "../entry.ts";

/**
 * Needed for the \R token and the UCP example, whose backslashes must survive. The descriptions
 * double theirs instead: a single one would put a real carriage return where \r should be shown, a
 * backspace for \b, and a bare "w" for \w. They cannot simply move to raw templates, since the
 * backticks around their code would end the template, and escaping those would leave the
 * backslashes visible. In the UCP example the mark covers all of "café"; without the setting, \w+
 * by default stops after "caf". The x and d in the limit tokens are taken up by their
 * descriptions, so rename them in both places.
 */
const { raw } = String;

/** What stands at the very start of a pattern and holds for all of it, and `\R`, which heeds it. */
export const patternSettings: readonly QuickrefEntry[] = [
  {
    token: "(*UTF)",
    title: "Unicode mode",
    description: "At the start of the pattern, makes it read whole characters beyond ASCII.",
    keywords: "utf unicode mode",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*UTF8)",
    title: "Unicode mode",
    description:
      "Makes the pattern read UTF-8, in a library that reads bytes. The one here does not: " +
      "write `(*UTF)`.",
    keywords: "utf unicode mode",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*UTF16)",
    title: "Unicode mode",
    description:
      "Makes the pattern read UTF-16, in a library that reads units of 16 bits, like the one " +
      "here. `(*UTF)` does the same.",
    keywords: "utf unicode mode",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*UTF32)",
    title: "Unicode mode",
    description:
      "Makes the pattern read UTF-32, in a library that reads units of 32 bits. The one here " +
      "does not: write `(*UTF)`.",
    keywords: "utf unicode mode",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*UCP)",
    title: "Unicode classes",
    description:
      "At the start of the pattern, lets `\\w`, `\\d`, `\\s` and `\\b` know the letters, " +
      "digits and spaces of all scripts.",
    example: { regex: raw`(*UCP)\w+`, testString: "«café»" },
    keywords: "ucp unicode properties accents accented",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*CR)",
    title: "Line ends",
    description: "At the start of the pattern, makes only `\\r` end a line.",
    keywords: "newlines lines linebreaks carriage convention",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*LF)",
    title: "Line ends",
    description: "At the start of the pattern, makes only `\\n` end a line, which is the default.",
    keywords: "newlines lines linebreaks linefeed convention",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*CRLF)",
    title: "Line ends",
    description: "At the start of the pattern, makes only `\\r\\n` end a line.",
    keywords: "newlines lines linebreaks windows convention",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*ANYCRLF)",
    title: "Line ends",
    description: "At the start of the pattern, makes `\\r`, `\\n` and `\\r\\n` end a line.",
    keywords: "newlines lines linebreaks windows convention",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*ANY)",
    title: "Line ends",
    description:
      "At the start of the pattern, makes every line break that Unicode knows end a line.",
    keywords: "newlines lines linebreaks unicode convention",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*NOTEMPTY)",
    title: "No empty matches",
    description: "At the start of the pattern, refuses matches without any text.",
    keywords: "empty zerolength nonempty",
    flavors: ["pcre2"],
  },
  {
    token: "(*NOTEMPTY_ATSTART)",
    title: "No empty match at the start",
    description:
      "At the start of the pattern, refuses a match without any text where the search begins.",
    keywords: "empty zerolength nonempty",
    flavors: ["pcre2"],
  },
  {
    token: "(*NO_JIT)",
    title: "No compiled code",
    description:
      "At the start of the pattern, keeps it from being compiled to machine code, which " +
      "never happens here.",
    keywords: "jit compiler optimization speed",
    flavors: ["pcre2"],
  },
  {
    token: raw`\R`,
    title: "Line break by the settings",
    description: [
      "Matches one line break of any kind.",
      "In PCRE and PCRE2, `(*BSR_ANYCRLF)` at the start of the pattern leaves out the rare kinds.",
    ],
    keywords: "newlines linebreaks crlf",
    flavors: ["pcre", "pcre2", "java"],
  },
  {
    token: "(*BSR_ANYCRLF)",
    title: "Kinds of line breaks",
    description: "At the start of the pattern, lets `\\R` match only `\\r`, `\\n` and `\\r\\n`.",
    keywords: "newlines linebreaks crlf bsr",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*BSR_UNICODE)",
    title: "Kinds of line breaks",
    description:
      "At the start of the pattern, lets `\\R` match every line break that Unicode knows, " +
      "which is the default.",
    keywords: "newlines linebreaks unicode bsr",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*LIMIT_MATCH=x)",
    title: "Limit of steps",
    description: "At the start of the pattern, ends the search with an error after x steps.",
    keywords: "limit steps maximum timeout backtracking",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*LIMIT_RECURSION=d)",
    title: "Limit of depth",
    description:
      "At the start of the pattern, ends the search with an error once its steps are nested " +
      "d deep.",
    keywords: "limit depth maximum recursion backtracking",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*NO_AUTO_POSSESS)",
    title: "No automatic possessives",
    description: [
      "At the start of the pattern, keeps quantifiers from becoming possessive by themselves.",
      "The matches stay the same; only the steps change.",
    ],
    keywords: "possessive optimization speed",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*NO_START_OPT)",
    title: "No quick start",
    description: [
      "At the start of the pattern, switches off the checks that rule out a place before it " +
        "is tried.",
      "Then verbs such as `(*COMMIT)` act at every place.",
    ],
    keywords: "optimization speed checks",
    flavors: ["pcre", "pcre2"],
  },
];
