/*
 * Lists the conditionals, which choose between two branches by a group, a recursion or a
 * lookaround. PCRE has all of them, .NET those without recursion, and Python only the one that
 * asks for a group.
 */
import type { QuickrefEntry } from "../entry.ts";

/**
 * Used just for patterns with a backslash; the others are the same as ordinary strings.
 */
const { raw } = String;

/**
 * The examples show both branches, or a place where the chosen one fails. In "ab, aab" the first
 * "ab" is no match: outside the recursion an a must be followed by the whole pattern again, and b
 * does not begin it. In "aab" the second a is inside the recursion, so b suffices. With the
 * lookahead, 3 stays unmarked because a digit ahead demands two digits. With the lookbehind, 7
 * does not follow "no ", so three letters are asked for and it fails.
 */
export const conditionals: readonly QuickrefEntry[] = [
  {
    token: "(?(1)yes|no)",
    title: "Group conditional",
    description: "Matches `yes` if group 1 took part in the match, otherwise `no`.",
    example: {
      regex: raw`(Mr )?\w+(?(1) Fox| Owl)`,
      flags: "g",
      testString: "«1|Mr »«Red Fox», «Old Owl»",
    },
    keywords: "if then else conditional condition groups participated",
    flavors: ["pcre", "pcre2", "python", "dotnet"],
  },
  {
    token: "(?(R)yes|no)",
    title: "Recursion conditional",
    description: "Matches `yes` while the pattern runs within itself, otherwise `no`.",
    example: {
      regex: "a(?(R)b|(?R))",
      testString: "ab, «aab»",
      note: "Only the second a needs a b after it: it is found within the recursion.",
    },
    keywords: "if then else conditional condition recursion recursive",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(?(R#)yes|no)",
    title: "Recursion conditional",
    description:
      "Matches `yes` while the group with that number runs within itself, otherwise `no`.",
    example: {
      regex: "(a(?(R1)b|(?1)))",
      testString: "ab, «1|aab»",
      note: "Only the second a needs a b after it: it is found within the recursion.",
    },
    keywords: "if then else conditional condition recursion recursive numbered",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(?(R&name)yes|no)",
    title: "Recursion conditional",
    description: "Matches `yes` while the group with that name runs within itself, otherwise `no`.",
    example: {
      regex: "(?<x>a(?(R&x)b|(?&x)))",
      testString: "ab, «1|aab»",
      note: "Only the second a needs a b after it: it is found within the recursion.",
    },
    keywords: "if then else conditional condition recursion recursive named",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(?(?=...)yes|no)",
    title: "Lookahead conditional",
    description: "Matches `yes` if the text ahead fits the lookahead, otherwise `no`.",
    example: { regex: raw`(?(?=\d)\d\d|[a-z])`, flags: "g", testString: "«12» «a» 3 «b»" },
    keywords: "if then else conditional condition lookahead",
    flavors: ["pcre", "pcre2", "dotnet"],
  },
  {
    token: "(?(?<=...)yes|no)",
    title: "Lookbehind conditional",
    description: "Matches `yes` if the text before fits the lookbehind, otherwise `no`.",
    example: { regex: raw`(?(?<=no )\d|[a-z]{3})`, flags: "g", testString: "no «5», 7 «and»" },
    keywords: "if then else conditional condition lookbehind",
    flavors: ["pcre", "pcre2", "dotnet"],
  },
];
