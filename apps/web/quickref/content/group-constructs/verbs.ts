/*
 * Lists the verbs that steer backtracking, from accepting at once to moving on to the next
 * alternative. PRUNE and SKIP use the same pattern shape and text, so that only their marks show
 * the difference; keep them in step. MARK shows a transcript instead of an example.
 */
import type { QuickrefEntry } from "../entry.ts";

/**
 * Keeps the backslashes of the patterns. The leading spaces in the MARK transcript are part of its
 * text too.
 */
const { raw } = String;

/**
 * At 456, \d{3} succeeds and " km" fails. PRUNE then bars the alternative \d at the 4 only; from
 * the 5 just two digits remain, so the verb is not reached and \d finds 5 and 6. SKIP restarts
 * after the 6 and finds none of them. COMMIT ends the search at "5 h", so "7 km" stays unmarked.
 * The THEN text has no marks because no match is expected.
 */
export const verbs: readonly QuickrefEntry[] = [
  {
    token: "(*ACCEPT)",
    title: "Accept",
    description: "Ends the match here with success: what follows in the pattern is not needed.",
    example: { regex: raw`\d\d(*ACCEPT) km`, flags: "g", testString: "«12» and «34»" },
    keywords: "accept succeed success stop verb control",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*FAIL)",
    title: "Fail",
    description: "Never matches, so that another way through the pattern must be found.",
    example: { regex: raw`\d+(*FAIL)|[a-z]+`, flags: "g", testString: "12 «cats»" },
    keywords: "fail never force backtrack verb control",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*MARK:NAME)",
    title: "Mark",
    description:
      "Names a way through the pattern; the match comes back with that name. In a test " +
      "program it looks like this:",
    code: raw`  re> /cat(*MARK:pet)|oak(*MARK:tree)/mark
data> a cat
 0: cat
MK: pet
data> an oak
 0: oak
MK: tree`,
    keywords: "mark name label verb control",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*COMMIT)",
    title: "Commit",
    description: "Gives up the whole search when what follows fails: nothing later is tried.",
    example: { regex: raw`\d+(*COMMIT) km`, flags: "g", testString: "«12 km», 5 h, 7 km" },
    keywords: "commit abort stop giveup backtrack verb control",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*PRUNE)",
    title: "Prune",
    description:
      "Tries nothing else from the present start when what follows fails: the search goes on " +
      "one character later.",
    example: {
      regex: raw`\d{3}(*PRUNE) km|\d`,
      flags: "g",
      testString: "«123 km», 4«5»«6» m",
      note: "After 456, no km follows. Only the 4 is passed over.",
    },
    keywords: "prune cut backtrack verb control",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*SKIP)",
    title: "Skip",
    description:
      "Passes over all that was matched so far when what follows fails: the search goes on " +
      "from here.",
    example: {
      regex: raw`\d{3}(*SKIP) km|\d`,
      flags: "g",
      testString: "«123 km», 456 m",
      note: "After 456, no km follows. All three digits are passed over.",
    },
    keywords: "skip jump exclude backtrack verb control",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(*THEN)",
    title: "Then",
    description: "Goes straight to the next alternative when what follows fails.",
    example: {
      regex: raw`(?:\d+(*THEN)5|x)`,
      testString: "12345",
      note: "Nothing is found: the digits may not give back the 5, and there is no x.",
    },
    keywords: "then alternative next backtrack verb control",
    flavors: ["pcre", "pcre2"],
  },
];
