/*
 * Holds the quick reference's entries on repetition: plain counts first, then greedy, lazy and
 * possessive repeating, then braces with spaces inside. One meaning can stand in two entries,
 * because each spelling carries its own list of flavors: `posix_bre` writes its braces with
 * backslashes, the others without. The list itself stays private; the map at the end gives its
 * entries a shared search text and exports the result in the same order.
 */
import { allBut, everyFlavor, type QuickrefEntry } from "./entry.ts";

/**
 * Keeps backslashes as typed: raw`a\{3\}` is the six characters a\{3\}, while a plain string would
 * drop both backslashes and show the spelling of the other flavors.
 */
const { raw } = String;

/**
 * Tokens are not unique here: `a*` stands once as the plain count and once as the greedy
 * quantifier, so code that tells entries apart must compare the objects or their titles. The marks
 * « and » in a test string must enclose exactly what the regex finds, in each flavor listed. For
 * `ha{3,6}` the last word has eight a, of which six are marked and two stand after the mark. The
 * possessive example has no marks because it finds nothing.
 */
const entries: readonly QuickrefEntry[] = [
  {
    token: "a?",
    title: "Zero or one",
    description: "Makes `a` optional: it may be there once or not at all.",
    example: { regex: "colou?r", flags: "g", testString: "«color» or «colour»" },
    keywords: "optional maybe once 0 1 question quantifier repetition",
    alsoCalled: ["Optional, not required"],
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: "a*",
    title: "Zero or more",
    description: "Repeats `a` as often as it can, or not at all.",
    example: { regex: "10*", flags: "g", testString: "«1», «10» and «100»" },
    keywords: "any many several times star asterisk kleene repeats quantifier",
    flavors: everyFlavor,
    basic: true,
  },
  {
    token: raw`a\{3\}`,
    title: "Exactly 3",
    description: "Repeats `a` exactly 3 times.",
    keywords: "exactly times count fixed braces repeats quantifier",
    flavors: ["posix_bre"],
    basic: true,
  },
  {
    token: raw`a\{3,\}`,
    title: "3 or more",
    description: "Repeats `a` at least 3 times.",
    keywords: "least minimum times braces repeats quantifier",
    flavors: ["posix_bre"],
    basic: true,
  },
  {
    token: raw`a\{3,6\}`,
    title: "Between 3 and 6",
    description: "Repeats `a` 3 to 6 times, as often as it can.",
    keywords: "range minimum maximum times braces repeats quantifier",
    flavors: ["posix_bre"],
    basic: true,
  },
  {
    token: "a+",
    title: "One or more",
    description: "Repeats `a` as often as it can, but at least once.",
    example: { regex: "10+", flags: "g", testString: "1, «10» and «100»" },
    keywords: "least one many several run plus times repeats quantifier",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: "a{3}",
    title: "Exactly 3",
    description: "Repeats `a` exactly 3 times.",
    example: { regex: "ha{3}", flags: "g", testString: "ha, «haaa»" },
    keywords: "exactly times count fixed braces repeats quantifier",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: "a{3,}",
    title: "3 or more",
    description: "Repeats `a` at least 3 times.",
    example: { regex: "ha{3,}", flags: "g", testString: "ha, «haaa», «haaaaa»" },
    keywords: "least minimum times braces repeats quantifier",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: "a{3,6}",
    title: "Between 3 and 6",
    description: "Repeats `a` 3 to 6 times, as often as it can.",
    example: { regex: "ha{3,6}", flags: "g", testString: "ha, «haaa», «haaaaaa»aa" },
    keywords: "range minimum maximum times braces repeats quantifier",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: "a*",
    title: "Greedy quantifier",
    description:
      "Takes as many `a` as it can, and gives some back only when the rest of the pattern " +
      "needs them.",
    example: { regex: "<.*>", testString: "«<b>bold</b>» text" },
    keywords: "greedy longest most much maximum repeats",
    flavors: everyFlavor,
  },
  {
    token: "a*?",
    title: "Lazy quantifier",
    description: [
      "Takes as few `a` as it can, and more only when the rest of the pattern needs them.",
      "A question mark makes any quantifier lazy: `a+?`, `a??`, `a{3,6}?`.",
    ],
    example: { regex: "<.*?>", flags: "g", testString: "«<b>»bold«</b>» text" },
    keywords: "lazy greedy shortest few fewest little minimal reluctant ungreedy nongreedy",
    flavors: allBut("posix_ere", "posix_bre"),
  },
  {
    token: "a*+",
    title: "Possessive quantifier",
    description: "Takes as many `a` as it can and never gives one back.",
    example: {
      regex: "<.*+>",
      testString: "<b>bold</b>",
      note: "Nothing is found: the last character is taken already when the pattern asks for it.",
    },
    keywords: "possessive atomic backtracking backtrack greedy repeats",
    flavors: ["pcre", "pcre2", "python", "java"],
  },
  {
    token: "a{ 3, 6 }",
    title: "Between 3 and 6, with spaces",
    description: "Repeats `a` 3 to 6 times: spaces within the braces mean nothing.",
    keywords: "spaces range braces times repeats",
    flavors: ["pcre2", "posix_ere"],
  },
  {
    token: raw`a\{ 3, 6 \}`,
    title: "Between 3 and 6, with spaces",
    description: "Repeats `a` 3 to 6 times: spaces within the braces mean nothing.",
    keywords: "spaces range braces times repeats",
    flavors: ["posix_bre"],
  },
];

/**
 * The spread comes last, so an entry's own `alsoCalled` replaces the shared one and is not joined
 * with it: `a?` keeps only "Optional, not required", while `a+` gets "Repeat, repetition". The
 * search reads these texts together with the title and translates them at that moment, so they
 * must stay untranslated here.
 */
export const quantifiers = entries.map(
  (entry): QuickrefEntry => ({ alsoCalled: ["Repeat, repetition"], ...entry }),
);
