import type { RegexFlavor } from "../frame/flavors.ts";

/** Patterns that the parser judges otherwise than the flavour's engine, on purpose. */
export interface KnownDifference {
  flavor: RegexFlavor;
  /** The flags under which the judgements differ, each alone; none when absent. */
  flags?: readonly string[];
  patterns: readonly string[];
  reason: string;
}

const { raw } = String;

export const knownDifferences: readonly KnownDifference[] = [
  {
    flavor: "javascript",
    patterns: [raw`\c1`, raw`\c!`, raw`[\c1]`, raw`[\c]`],
    reason: "A control escape without a letter is a slip, though the engine reads its backslash.",
  },
  {
    flavor: "javascript",
    patterns: [raw`\k`, raw`\k<n>`, raw`[\k]`],
    reason: "A named reference without a group is a slip, though the engine reads a plain k.",
  },
  {
    flavor: "javascript",
    patterns: [raw`\8`, raw`(a)\8`],
    reason: "A reference without a group is a slip, though the engine reads a plain digit.",
  },
  {
    flavor: "javascript",
    patterns: ["(?=a)*", "(?!a){2}"],
    reason: "Repeating an assertion is a slip that the engine allows for the sake of old pages.",
  },
  {
    flavor: "javascript",
    flags: ["", "u", "v"],
    patterns: ["(?<$a>b)", "(?<a\u203f>b)", raw`(?<\u0061>b)`],
    reason: "Group names are letters, digits and underscores, as in the other flavours.",
  },
  {
    flavor: "javascript",
    flags: ["v"],
    patterns: ["[a--[]]", "[[]&&a]"],
    reason: "An empty class is no operand: the operation would do nothing.",
  },
  {
    flavor: "javascript",
    flags: ["v"],
    patterns: [raw`[^a--\q{bc}]`, raw`[^a&&\q{bc}]`],
    reason: "A negated class takes no strings, not even ones that an operator removes again.",
  },
  {
    flavor: "javascript",
    flags: ["v"],
    patterns: [raw`[^\p{RGI_Emoji}]`, raw`\P{RGI_Emoji}`],
    reason: "The engine itself reports negated properties of strings.",
  },
];
