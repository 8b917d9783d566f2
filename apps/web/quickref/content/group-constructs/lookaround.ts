/*
 * Holds the quick-reference entries for assertions: lookahead, lookbehind, scans of captured
 * groups and script runs. It is plain data, built once when the module loads; allBut works out the
 * flavors of the two common lookaheads, and the other entries list theirs. Both lookbehind tokens
 * occur twice, since pcre, pcre2, python and java get a second sentence about limited length that
 * javascript and dotnet do not. A token alone therefore does not identify an entry, and the two
 * flavor lists must stay disjoint, or one flavor would get both texts. The test strings carry
 * their expected matches in the marks that readMarkedText cuts.
 */
import { allBut, type QuickrefEntry } from "../entry.ts";

const { raw } = String;

/** What a pattern asks of the text around a place, or of a text that was already matched. */
export const lookaround: readonly QuickrefEntry[] = [
  {
    token: "(?=...)",
    title: "Positive lookahead",
    description:
      "Matches where the text ahead fits the pattern inside. That text does not become part " +
      "of the match.",
    example: { regex: raw`\d+(?= km)`, flags: "g", testString: "«12» km by boat, 40 min on foot" },
    keywords: "followed ahead next lookahead lookaround assertion zerowidth",
    flavors: allBut("golang", "rust", "posix_ere", "posix_bre"),
  },
  {
    token: "(?!...)",
    title: "Negative lookahead",
    description: "Matches where the text ahead does not fit the pattern inside.",
    example: { regex: "q(?!u)", flags: "g", testString: "quiz, Ira«q»" },
    keywords: "followed unless negated except ahead lookahead lookaround assertion zerowidth",
    flavors: allBut("golang", "rust", "posix_ere", "posix_bre"),
  },
  {
    token: "(?<=...)",
    title: "Positive lookbehind",
    description: [
      "Matches where the text before fits the pattern inside. That text does not become part " +
        "of the match.",
      "Its length must be limited, and fixed in Python and PCRE.",
    ],
    example: { regex: "(?<=un)tie", testString: "tie, un«tie»" },
    keywords: "preceded behind previous lookbehind lookaround assertion zerowidth",
    flavors: ["pcre", "pcre2", "python", "java"],
  },
  {
    token: "(?<!...)",
    title: "Negative lookbehind",
    description: [
      "Matches where the text before does not fit the pattern inside.",
      "Its length must be limited, and fixed in Python and PCRE.",
    ],
    example: { regex: "(?<!un)tie", testString: "untie, «tie»" },
    keywords: "preceded unless negated except behind lookbehind lookaround assertion zerowidth",
    flavors: ["pcre", "pcre2", "python", "java"],
  },
  {
    token: "(?<=...)",
    title: "Positive lookbehind",
    description:
      "Matches where the text before fits the pattern inside. That text does not become part " +
      "of the match.",
    example: { regex: "(?<=un)tie", testString: "tie, un«tie»" },
    keywords: "preceded behind previous lookbehind lookaround assertion zerowidth",
    flavors: ["javascript", "dotnet"],
  },
  {
    token: "(?<!...)",
    title: "Negative lookbehind",
    description: "Matches where the text before does not fit the pattern inside.",
    example: { regex: "(?<!un)tie", testString: "untie, «tie»" },
    keywords: "preceded unless negated except behind lookbehind lookaround assertion zerowidth",
    flavors: ["javascript", "dotnet"],
  },
  {
    token: "(*pla:...)",
    title: "Lookaround in letters",
    description:
      "Matches where the text ahead fits the pattern inside, like `(?=...)`. In the same way " +
      "`nla` stands for `(?!...)`, `plb` for `(?<=...)` and `nlb` for `(?<!...)`.",
    keywords: "lookahead lookbehind lookaround assertion alphabetic synonym",
    flavors: ["pcre2"],
  },
  {
    token: "(*non_atomic_positive_lookahead:...)",
    title: "Non-atomic lookahead",
    description:
      "Works like `(?=...)`, but looks ahead again in another way when the rest of the " +
      "pattern fails.",
    example: {
      regex: raw`^(*non_atomic_positive_lookahead:.*(\d)).*\1.*\1`,
      testString: "«1 2 »«1|2» 3",
      note: "This finds a digit that comes twice: the 3 does not, so the 2 is tried.",
    },
    keywords: "lookahead lookaround assertion atomic backtracking napla",
    flavors: ["pcre2"],
  },
  {
    token: "(*scan_substring:(grouplist)...)",
    title: "Scan of a captured text",
    description: "Matches if the pattern inside finds something in the text of the listed groups.",
    example: {
      regex: raw`\b(\w+)\b(*scan_substring:(1).*ee)`,
      flags: "g",
      testString: "a «1|green» «1|tree», a red one",
    },
    keywords: "scan substring captured groups search assertion",
    flavors: ["pcre2"],
  },
  {
    token: "(*scs:(grouplist)...)",
    title: "Scan of a captured text",
    description:
      "Matches if the pattern inside finds something in the text of the listed groups. The " +
      "short form of `(*scan_substring:...)`.",
    keywords: "scan substring captured groups search assertion",
    flavors: ["pcre2"],
  },
  {
    token: "(*script_run:...)",
    title: "Script run",
    description:
      "Matches only characters of one script, so that no foreign letter can hide among them.",
    example: {
      regex: raw`(*script_run:\S+)`,
      flags: "g",
      testString: "«apple» «\u0430»«pple»",
      note: "The second word begins with a Cyrillic letter.",
    },
    keywords: "script run spoofing lookalike homograph security unicode",
    flavors: ["pcre2"],
  },
  {
    token: "(*sr:...)",
    title: "Script run",
    description:
      "Matches only characters of one script, so that no foreign letter can hide among them. " +
      "The short form of `(*script_run:...)`.",
    keywords: "script run spoofing lookalike homograph security unicode",
    flavors: ["pcre2"],
  },
];
