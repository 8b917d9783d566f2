/*
 * Lists the notations that run a pattern again, along with (?P=name), which repeats matched text
 * instead. The entries for named groups spread their wording from group-references.ts, so a change
 * there also reaches meta-sequences.ts. Fields written after a spread win over the shared ones.
 */
import type { QuickrefEntry } from "../entry.ts";
import { patternOfNamedGroup, textOfNamedGroup } from "../group-references.ts";

/**
 * The DEFINE code also relies on the template keeping its line breaks and spaces, so indenting
 * those lines would change what is shown.
 */
const { raw } = String;

/**
 * In (\d\d):(?1), group 1 holds 10 and the call then matches 45 without changing the group, so 45
 * is marked as plain match. By contrast, (?P<x>\w)(?P=x) needs the same letter twice. The pattern
 * a(?R)?b finds "aaabbb" by nesting three levels deep.
 */
export const recursion: readonly QuickrefEntry[] = [
  {
    token: "(?R)",
    title: "Whole pattern again",
    description: "Runs the whole pattern within itself, so that it can match nested text.",
    example: { regex: "a(?R)?b", flags: "g", testString: "«ab», «aaabbb»" },
    keywords: "recursion recursive recurse nested nesting balanced parentheses",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(?1)",
    title: "Pattern of group 1 again",
    description: "Runs the pattern of group 1 here, so it may match other text than the group did.",
    example: { regex: raw`(\d\d):(?1)`, testString: "at «1|10»«:45»" },
    keywords: "subroutine call reuse recursion pattern numbered",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(?+1)",
    title: "Pattern of the next group",
    description: "Runs the pattern of the group that comes next.",
    example: { regex: raw`(?+1):(\d\d)`, testString: "at «10:»«1|45»" },
    keywords: "subroutine call reuse recursion pattern relative",
    flavors: ["pcre", "pcre2"],
  },
  {
    ...patternOfNamedGroup,
    token: "(?&name)",
    example: { regex: raw`(?<two>\d\d):(?&two)`, testString: "at «1|10»«:45»" },
    flavors: ["pcre", "pcre2"],
  },
  {
    ...textOfNamedGroup,
    token: "(?P=name)",
    example: { regex: raw`(?P<x>\w)(?P=x)`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    flavors: ["pcre", "pcre2", "python"],
  },
  {
    ...patternOfNamedGroup,
    token: "(?P>name)",
    example: { regex: raw`(?P<two>\d\d):(?P>two)`, testString: "at «1|10»«:45»" },
    flavors: ["pcre", "pcre2"],
  },
  {
    token: "(?(DEFINE)...)",
    title: "Definitions",
    description:
      "Holds groups that run only when they are called by name. With the flag `/x`, the " +
      "pattern below finds an IP address:",
    code: raw`(?(DEFINE)
  (?<byte> 25[0-5] | 2[0-4]\d | 1?\d?\d )
)
\b (?&byte) (?: \. (?&byte) ){3} \b`,
    example: { regex: raw`(?(DEFINE)(?<two>\d\d))(?&two):(?&two)`, testString: "at «10:45»" },
    keywords: "define definitions subroutine library reuse grammar",
    flavors: ["pcre", "pcre2"],
  },
];
