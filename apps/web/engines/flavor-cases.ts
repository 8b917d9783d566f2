import type { RegexFlavor } from "@sievelab/regex-parser";

const { raw } = String;

/**
 * A pattern, a text, and what each flavour makes of them.
 *
 * Matches stand between blanks. Each lists its groups, the whole match first, by start and end in UTF-16
 * code units: "0-3,0-1,-" has a group that took no part. Behind a position may stand ":name", "#" with the
 * number of a capture within its group, and "*mark". No match at all is "".
 */
export interface FlavorCase {
  regex: string;
  /** The pattern in basic POSIX syntax; without it that flavour has no such thing and is left out. */
  basic?: string;
  /** Those that a flavour lacks are left out; its default ones when absent. */
  flags?: string;
  text: string;
  finds: string;
  /** What others find, and who they are. */
  otherwise?: readonly (readonly [finds: string, ...flavors: RegexFlavor[]])[];
  /** The flavours that are asked, where not all are. */
  only?: readonly RegexFlavor[];
}

/** The parser finds an error in the pattern, and the engine does not take it either. */
export const REFUSED = "refused";

/** The parser warns of what the engine would take, as the user hardly means it. */
export const WARNED = "refused by the parser alone";

const noLookaround: FlavorCase["otherwise"] = [[REFUSED, "golang", "rust", "posix_ere"]];

export const flavorCases: readonly FlavorCase[] = [
  // What all flavours share.
  { regex: "b[cd]", basic: "b[cd]", text: "é😀bc bd", finds: "3-5 6-8" },
  {
    regex: "(a)(b)?",
    basic: raw`\(a\)\(b\)\{0,1\}`,
    text: "ab a",
    finds: "0-2,0-1,1-2 3-4,3-4,-",
  },
  { regex: "(a)|(b)", text: "ab", finds: "0-1,0-1,- 1-2,-,1-2" },
  {
    regex: "a|ab|abc",
    text: "abc",
    finds: "0-1",
    // The longest match counts, not the first alternative.
    otherwise: [["0-3", "posix_ere"]],
  },
  {
    regex: "(z)((a+)?(b+)?(c))*",
    text: "zaacbbbcac",
    finds: "0-10,0-1,8-10,8-9,4-7,9-10",
    otherwise: [
      ["0-10,0-1,8-10,8-9,-,9-10", "javascript"],
      ["0-10,0-1,1-4#0,4-8#1,8-10#2,1-3#0,8-9#1,4-7,3-4#0,7-8#1,9-10#2", "dotnet"],
    ],
  },
  { regex: "a{2,3}", basic: raw`a\{2,3\}`, text: "aaaaa", finds: "0-3 3-5" },
  { regex: raw`\.\*\[\\`, basic: raw`\.\*\[\\`, text: raw`.*[\ `, finds: "0-4" },
  { regex: "[^a]", basic: "[^a]", text: "a\n\0", finds: "1-2 2-3" },
  {
    regex: "[]a-]",
    basic: "[]a-]",
    text: "]a-",
    finds: "0-1 1-2 2-3",
    otherwise: [["", "javascript"]],
  },

  // Empty matches.
  {
    regex: "a*",
    basic: "a*",
    text: "baab",
    finds: "0-0 1-3 3-3 4-4",
    otherwise: [["0-0 1-3 4-4", "golang", "rust", "posix_ere", "posix_bre"]],
  },
  {
    regex: "x*",
    basic: "x*",
    flags: "gu",
    text: "é😀",
    finds: "0-0 1-1 3-3",
    otherwise: [["0-0 1-1 2-2 3-3", "java", "dotnet"]],
  },
  { regex: "()", basic: raw`\(\)`, text: "a", finds: "0-0,0-0 1-1,1-1" },
  { regex: "", text: "", finds: "0-0" },

  // Characters beyond the Basic Multilingual Plane, and halves of them.
  {
    regex: ".",
    basic: ".",
    flags: "gu",
    text: "a😀é",
    finds: "0-1 1-3 3-4",
    otherwise: [["0-1 1-2 2-3 3-4", "dotnet"]],
  },
  {
    regex: "[😀é]",
    basic: "[😀é]",
    flags: "gu",
    text: "é😀",
    finds: "0-1 1-3",
    otherwise: [["0-1 1-2 2-3", "dotnet"]],
  },
  {
    regex: ".",
    basic: ".",
    flags: "gu",
    text: "\ud800a",
    finds: "0-1 1-2",
    otherwise: [
      ["-25", "pcre2"],
      ["-10", "pcre"],
    ],
  },
  {
    regex: raw`\x{1F600}`,
    flags: "gu",
    text: "😀",
    finds: "0-2",
    only: ["pcre2", "pcre", "golang", "java", "rust", "posix_ere"],
  },
  { regex: raw`\u{1F600}`, flags: "gu", text: "😀", finds: "0-2", only: ["javascript", "rust"] },
  { regex: raw`\U0001F600`, flags: "gu", text: "😀", finds: "0-2", only: ["python", "rust"] },

  // Line endings, and the flags that change how they count.
  { regex: "^a$", basic: "^a$", flags: "gm", text: "a\nb\na", finds: "0-1 4-5" },
  { regex: "^a$", basic: "^a$", flags: "g", text: "a\nb\na", finds: "" },
  {
    regex: "^a$",
    basic: "^a$",
    flags: "gmu",
    text: "a\r\na\ra\u2028a\u0085a",
    finds: "",
    otherwise: [
      ["0-1 3-4 5-6", "javascript"],
      ["0-1 3-4 5-6 7-8 9-10", "java", "posix_ere", "posix_bre"],
    ],
  },
  {
    regex: "a$",
    basic: "a$",
    flags: "gu",
    text: "a\n",
    finds: "0-1",
    otherwise: [["", "javascript", "golang", "rust", "posix_ere", "posix_bre"]],
  },
  {
    regex: "a.",
    basic: "a.",
    flags: "gu",
    text: "a\na\ra\u2028a\u0085",
    finds: "2-4 4-6 6-8",
    otherwise: [
      ["6-8", "javascript"],
      ["", "java", "posix_ere", "posix_bre"],
    ],
  },
  { regex: "a.", basic: "a.", flags: "gsu", text: "a\na\r", finds: "0-2 2-4" },
  {
    regex: raw`\Aa\Z`,
    flags: "gmu",
    text: "a\n",
    finds: "0-1",
    otherwise: [["", "python"]],
    only: ["pcre2", "pcre", "python", "java", "dotnet", "posix_ere"],
  },
  { regex: raw`\R`, text: "\r\n\n", finds: "0-2 2-3", only: ["pcre2", "pcre", "java"] },
  { regex: "^a$", flags: "gmuR", text: "a\r\na", finds: "0-1 3-4", only: ["rust"] },

  // Case.
  { regex: "k", basic: "k", flags: "giu", text: "kK\u212a", finds: "0-1 1-2 2-3" },
  {
    regex: "É",
    basic: "É",
    flags: "gi",
    text: "éÉ",
    finds: "0-1 1-2",
    otherwise: [
      ["1-2", "pcre2", "pcre", "java"],
      [WARNED, "rust"],
    ],
  },
  {
    regex: "σ𐐀",
    basic: "σ𐐀",
    flags: "giu",
    text: "ς𐐨",
    finds: "0-3",
    otherwise: [["", "dotnet"]],
  },
  { regex: "[à-ý]+", flags: "giu", text: "ÀÉ é", finds: "0-2 3-4" },
  {
    regex: "(?i:a)b",
    text: "Ab AB",
    finds: "0-2",
    otherwise: [[REFUSED, "posix_ere"]],
  },

  // Classes beyond ASCII.
  {
    regex: raw`\w+`,
    flags: "gu",
    text: "né٣",
    finds: "0-3",
    otherwise: [["0-1", "javascript", "golang", "java"]],
  },
  {
    regex: raw`\bé`,
    flags: "gu",
    text: "é né",
    finds: "0-1",
    otherwise: [["3-4", "javascript", "golang"]],
  },
  { regex: raw`\w`, flags: "ga", text: "é1", finds: "1-2", only: ["python"] },
  { regex: raw`\w`, flags: "gU", text: "é1", finds: "0-1 1-2", only: ["java"] },
  {
    regex: raw`\p{Lu}`,
    flags: "gu",
    text: "aÉ",
    finds: "1-2",
    otherwise: [[REFUSED, "python"]],
  },
  {
    regex: "[[:alpha:]]",
    basic: "[[:alpha:]]",
    text: "aλ1",
    finds: "0-1",
    otherwise: [["0-1 1-2", "posix_ere", "posix_bre"]],
    only: ["pcre2", "pcre", "golang", "rust", "posix_ere", "posix_bre"],
  },
  { regex: "[a-z&&[^b]]", text: "abc", finds: "0-1 2-3", only: ["java", "rust"] },
  { regex: "[a-z-[b]]", text: "abc", finds: "0-1 2-3", only: ["dotnet"] },
  { regex: raw`\p{RGI_Emoji}`, flags: "gv", text: "x👩‍👦", finds: "1-6", only: ["javascript"] },
  {
    regex: "[[=e=]][[.space.]]",
    basic: "[[=e=]][[.space.]]",
    text: "é ",
    finds: "0-2",
    only: ["posix_ere", "posix_bre"],
  },

  // Groups with names.
  {
    regex: raw`(?<year>\d{4})-(?<month>\d\d)`,
    text: "2024-05",
    finds: "0-7,0-4:year,5-7:month",
    otherwise: [
      ["0-7,0-4,5-7", "javascript", "java"],
      [REFUSED, "python", "posix_ere"],
    ],
  },
  {
    regex: raw`(?P<year>\d{4})`,
    text: "2024",
    finds: "0-4,0-4:year",
    otherwise: [[REFUSED, "javascript", "java", "dotnet", "posix_ere"]],
  },
  {
    regex: "(?<n>a)|(?<n>b)",
    text: "ab",
    finds: REFUSED,
    otherwise: [
      ["0-1,0-1,- 1-2,-,1-2", "javascript"],
      ["0-1,0-1:n 1-2,1-2:n", "dotnet"],
      ["0-1,0-1:n,-:n 1-2,-:n,1-2:n", "golang"],
    ],
  },
  {
    regex: "(?<n>a)|(?<n>b)",
    flags: "gJ",
    text: "ab",
    finds: "0-1,0-1:n,-:n 1-2,-:n,1-2:n",
    only: ["pcre2", "pcre"],
  },

  // What only engines that go back can do.
  {
    regex: raw`(a)\1`,
    basic: raw`\(a\)\1`,
    text: "aa",
    finds: "0-2,0-1",
    otherwise: [[REFUSED, "golang", "rust", "posix_ere"]],
  },
  { regex: "(?=b)", text: "ab", finds: "1-1", otherwise: noLookaround },
  { regex: "(?<=a)b|(?<!a)c", text: "ab ac c", finds: "1-2 6-7", otherwise: noLookaround },
  {
    regex: "(?<=a+)b",
    text: "aab",
    finds: REFUSED,
    otherwise: [["2-3", "javascript", "dotnet", "java"]],
  },
  { regex: "a+?", text: "aa", finds: "0-1 1-2", otherwise: [[REFUSED, "posix_ere"]] },
  {
    regex: "(?>a+)a",
    text: "aa",
    finds: "",
    otherwise: [[REFUSED, "javascript", "golang", "rust", "posix_ere"]],
  },
  {
    regex: "(a)?(?(1)b|c)",
    text: "ab c",
    finds: "0-2,0-1 3-4,-",
    otherwise: [[REFUSED, "javascript", "golang", "java", "rust", "posix_ere"]],
  },
  { regex: raw`\((?:[^()]|(?R))*\)`, text: "(a(b)c) (", finds: "0-7", only: ["pcre2", "pcre"] },
  { regex: raw`(?|(a)|(b))\1`, text: "aabb", finds: "0-2,0-1 2-4,2-3", only: ["pcre2", "pcre"] },
  { regex: raw`a(*SKIP)(*F)|b\K.`, text: "abc", finds: "2-3", only: ["pcre2", "pcre"] },
  { regex: "(*MARK:x)a|(*MARK:y)b", text: "ab", finds: "0-1*x 1-2*y", only: ["pcre2"] },
  { regex: "(?<o>a)+(?<-o>b)+", text: "aab", finds: "0-3,0-1:o", only: ["dotnet"] },
  { regex: "a", flags: "gR", text: "aa", finds: "1-2 0-1", only: ["dotnet"] },
  { regex: "a", flags: "gy", text: "aa a", finds: "0-1 1-2", only: ["javascript"] },
  {
    regex: "a+",
    flags: "gU",
    text: "aa",
    finds: "0-1 1-2",
    only: ["pcre2", "pcre", "golang", "rust"],
  },
  {
    regex: "a b # c",
    flags: "gux",
    text: "ab",
    finds: "0-2",
    only: ["pcre2", "pcre", "python", "java", "dotnet", "rust"],
  },

  // What is wrong.
  { regex: "(", basic: raw`\(`, text: "", finds: REFUSED },
  { regex: "[b-a]", basic: "[b-a]", text: "", finds: REFUSED },
  { regex: "a{2,1}", basic: raw`a\{2,1\}`, text: "", finds: REFUSED },
  { regex: "*a", text: "", finds: REFUSED },
  {
    regex: raw`(?:\w{999}){999}`,
    flags: "gu",
    text: "",
    finds: "",
    otherwise: [
      [REFUSED, "golang", "posix_ere"],
      ["regular expression is too large", "rust"],
    ],
  },
  {
    regex: "(a+)+$",
    text: `${"a".repeat(60)}b`,
    finds: "",
    otherwise: [
      ["-47", "pcre2"],
      ["-8", "pcre"],
      ["POSIX_ERROR_COMPLEXITY", "posix_ere"],
      ["TIMEOUT_ERROR", "javascript", "python", "dotnet"],
    ],
  },
];

/** What the matches of a pattern are replaced by. */
export interface ReplacementCase extends Pick<FlavorCase, "regex" | "basic" | "text" | "only"> {
  by: string;
  /** The whole text that comes out. */
  gives: string;
  /** The replacements alone, which an extraction shows. */
  extracts: string;
}

const dollarFlavors: readonly RegexFlavor[] = [
  "pcre2",
  "pcre",
  "golang",
  "javascript",
  "java",
  "dotnet",
  "rust",
  "posix_ere",
];

export const replacementCases: readonly ReplacementCase[] = [
  {
    regex: "b(.)",
    text: "é😀bc bd",
    by: "<$1>",
    gives: "é😀<c> <d>",
    extracts: "<c><d>",
    only: dollarFlavors,
  },
  {
    regex: "(a)|b",
    text: "ab",
    by: "[$1]",
    gives: "[a][]",
    extracts: "[a][]",
    only: dollarFlavors,
  },
  {
    regex: "x*",
    text: "é",
    by: "-",
    gives: "-é-",
    extracts: "--",
    basic: "x*",
    only: [...dollarFlavors, "python", "posix_bre"],
  },
  {
    regex: "b(.)",
    basic: raw`b\(.\)`,
    text: "bc",
    by: raw`<\1>`,
    gives: "<c>",
    extracts: "<c>",
    only: ["python", "posix_ere", "posix_bre"],
  },
  { regex: "(?<n>a)", text: "a", by: "$n$&", gives: "$na", extracts: "$na", only: ["dotnet"] },
  { regex: "(?<n>a)", text: "a", by: "$<n>$&", gives: "aa", extracts: "aa", only: ["javascript"] },
  {
    regex: "(?<n>a)",
    text: "a",
    // biome-ignore lint/suspicious/noTemplateCurlyInString: the flavours' own syntax
    by: "${n}_",
    gives: "a_",
    extracts: "a_",
    only: ["pcre2", "golang", "java", "dotnet", "rust"],
  },
  {
    regex: "(?P<n>a)",
    text: "a",
    by: raw`\g<n>\g<0>`,
    gives: "aa",
    extracts: "aa",
    only: ["python"],
  },
  { regex: "a", text: "a", by: raw`\U$0\n\x41`, gives: "A\nA", extracts: "A\nA", only: ["pcre2"] },
  {
    regex: "(?<n>ab)(c)?",
    text: "😀ab",
    by: raw`\U\g<n>\E-$1$2\x41`,
    gives: "😀AB-abA",
    extracts: "AB-abA",
    only: ["pcre"],
  },
];
