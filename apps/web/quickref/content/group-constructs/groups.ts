/*
 * Lists the groups that hold, capture, name or balance a part of a pattern. A construct has
 * several entries where its spelling or its explanation differs between flavors, and the flavor
 * lists of entries with the same token do not overlap. `(...)` leaves out posix_bre, for which
 * `\(...\)` stands alone, so every flavor has one plain capturing group. `(?<name>...)` stands
 * three times, once with the .NET rule that named groups are numbered after the unnamed ones.
 * Entries marked basic also appear among the common tokens.
 */
import { allBut, type QuickrefEntry } from "../entry.ts";

/**
 * Keeps the backslashes of tokens and patterns. In the marked texts a number before the bar is
 * that of a group, and a match may be cut into pieces: "«1|12»« km»" is one match, of which group
 * 1 holds 12. For the branch reset both alternatives use number 1, so 12 and 34 carry the same
 * mark. The atomic example has no marks, because `\d+` takes all of 12345 and gives no 5 back,
 * from whichever digit the search starts.
 */
const { raw } = String;

/**
 * Shared by the six entries for named groups, which spread it first and add their token,
 * description, example and flavors; a field repeated after the spread would win. `satisfies`
 * checks the fields but leaves both of them present in the type. Annotated as a Partial, the title
 * could be undefined and the spread would no longer make a full entry. The balancing groups have
 * words of their own. In their example "aabbbb", two captures of `open` allow two b, and the third
 * finds nothing to take back, so the match is "aabb".
 */
const namedGroup = {
  title: "Named capturing group",
  keywords: "named name capture capturing groups label",
} satisfies Partial<QuickrefEntry>;

/** Plain groups, then named ones, then those that .NET balances. */
export const groups: readonly QuickrefEntry[] = [
  {
    token: "(?:...)",
    title: "Non-capturing group",
    description: "Holds a part of the pattern together without capturing it.",
    example: { regex: "(?:ha)+", flags: "g", testString: "«ha», «hahaha»" },
    keywords:
      "without capture capturing noncapturing groups parenthesis parentheses brackets together",
    flavors: allBut("posix_ere", "posix_bre"),
    basic: true,
  },
  {
    token: "(...)",
    title: "Capturing group",
    description:
      "Captures what the pattern inside matches, so that a replacement or your code can use it.",
    example: { regex: raw`(\d+) km`, flags: "g", testString: "«1|12»« km» or «1|7»« km»" },
    keywords:
      "capture capturing groups remember save extract subpattern parenthesis parentheses brackets",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: raw`\(...\)`,
    title: "Capturing group",
    description:
      "Captures what the pattern inside matches, so that a replacement or your code can use it.",
    keywords:
      "capture capturing groups remember save extract subpattern parenthesis parentheses brackets",
    flavors: ["posix_bre"],
    basic: true,
  },
  {
    token: "(?>...)",
    title: "Atomic group",
    description:
      "Holds a part of the pattern together, and never gives back what that part has taken.",
    example: {
      regex: raw`(?>\d+)5`,
      testString: "12345",
      note: "Nothing is found: the group keeps the 5 that the pattern asks for next.",
    },
    keywords: "atomic possessive backtracking backtrack independent",
    flavors: ["pcre", "pcre2", "python", "java", "dotnet"],
  },
  {
    token: "(*atomic:...)",
    title: "Atomic group",
    description:
      "Holds a part of the pattern together and never gives back what that part has taken, " +
      "like `(?>...)`.",
    keywords: "atomic possessive backtracking backtrack independent",
    flavors: ["pcre2"],
  },
  {
    token: "(?|...)",
    title: "Branch reset group",
    description:
      "Starts each alternative with the same group number, so it does not matter which one " +
      "matched.",
    example: {
      regex: raw`(?|(\d+) km|km (\d+))`,
      flags: "g",
      testString: "«1|12»« km», «km »«1|34»",
    },
    keywords: "branch reset duplicate numbers alternatives renumber",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(?#...)",
    title: "Comment",
    description: "Holds a comment, which the search passes over.",
    example: { regex: raw`\d+(?#how far) km`, flags: "g", testString: "«12 km» or «7 km»" },
    keywords: "comment note remark annotation explain hash",
    flavors: ["pcre", "pcre2", "python", "dotnet"],
  },
  {
    ...namedGroup,
    token: "(?'name'...)",
    description: "Captures what the pattern inside matches, under a name of your own.",
    example: {
      regex: raw`(?'hour'\d+):\d\d`,
      flags: "g",
      testString: "Open «1|9»«:30» to «1|17»«:15»",
    },
    flavors: ["pcre", "pcre2"],
  },
  {
    ...namedGroup,
    token: "(?<name>...)",
    description: "Captures what the pattern inside matches, under a name of your own.",
    example: {
      regex: raw`(?<hour>\d+):\d\d`,
      flags: "g",
      testString: "Open «1|9»«:30» to «1|17»«:15»",
    },
    flavors: ["pcre", "pcre2"],
  },
  {
    ...namedGroup,
    token: "(?'name'...)",
    description: [
      "Captures what the pattern inside matches, under a name of your own.",
      "Named groups also have a number, after those of all groups without a name.",
    ],
    example: {
      regex: raw`(?'hour'\d+):\d\d`,
      flags: "g",
      testString: "Open «1|9»«:30» to «1|17»«:15»",
    },
    flavors: ["dotnet"],
  },
  {
    ...namedGroup,
    token: "(?<name>...)",
    description: [
      "Captures what the pattern inside matches, under a name of your own.",
      "Named groups also have a number, after those of all groups without a name.",
    ],
    example: {
      regex: raw`(?<hour>\d+):\d\d`,
      flags: "g",
      testString: "Open «1|9»«:30» to «1|17»«:15»",
    },
    flavors: ["dotnet"],
  },
  {
    ...namedGroup,
    token: "(?<name>...)",
    description: "Captures what the pattern inside matches, under a name of your own.",
    example: {
      regex: raw`(?<hour>\d+):\d\d`,
      flags: "g",
      testString: "Open «1|9»«:30» to «1|17»«:15»",
    },
    flavors: ["javascript", "golang", "java", "rust"],
  },
  {
    ...namedGroup,
    token: "(?P<name>...)",
    description: "Captures what the pattern inside matches, under a name of your own.",
    example: {
      regex: raw`(?P<hour>\d+):\d\d`,
      flags: "g",
      testString: "Open «1|9»«:30» to «1|17»«:15»",
    },
    flavors: ["pcre", "pcre2", "python", "golang", "rust"],
  },
  {
    token: "(?<name1-name2>...)",
    title: "Balancing group",
    description: [
      "Captures, as `name1`, the text between the last capture of `name2` and this group.",
      "It also takes that capture of `name2` back; without one it fails.",
    ],
    example: { regex: raw`(?<open>\()\w+(?<text-open>\))`, testString: "a «(»«2|b»«)» c" },
    keywords: "balancing balanced nested pairs parentheses matching",
    flavors: ["dotnet"],
  },
  {
    token: "(?<-name2>...)",
    title: "Balancing group",
    description: [
      "Takes back the last capture of `name2`, and fails when there is none left.",
      "So a text is closed at most as often as it was opened.",
    ],
    example: { regex: "(?<open>a)+(?<-open>b)+", testString: "«aabb»bb" },
    keywords: "balancing balanced nested pairs parentheses matching count",
    flavors: ["dotnet"],
  },
  {
    token: "(?'name1-name2'...)",
    title: "Balancing group",
    description: [
      "Captures, as `name1`, the text between the last capture of `name2` and this group.",
      "It also takes that capture of `name2` back; without one it fails.",
    ],
    example: { regex: raw`(?'open'\()\w+(?'text-open'\))`, testString: "a «(»«2|b»«)» c" },
    keywords: "balancing balanced nested pairs parentheses matching",
    flavors: ["dotnet"],
  },
  {
    token: "(?'-name2'...)",
    title: "Balancing group",
    description: [
      "Takes back the last capture of `name2`, and fails when there is none left.",
      "So a text is closed at most as often as it was opened.",
    ],
    example: { regex: "(?'open'a)+(?'-open'b)+", testString: "«aabb»bb" },
    keywords: "balancing balanced nested pairs parentheses matching count",
    flavors: ["dotnet"],
  },
];
