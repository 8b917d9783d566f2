/*
 * Lists the inline flag notations by flavor, because the letters allowed in the token differ. Two
 * shared pieces are spread into the entries, which add their own token and flavors. JavaScript
 * appears only among the group forms.
 */
import type { TextKey } from "@sievelab/translations";
import type { QuickrefEntry } from "../entry.ts";

/**
 * Comes first in the descriptions below, except for pcre and python, which share one longer text
 * with Python's limits.
 */
const switchedOn: TextKey = "Switches on flags for the rest of the pattern.";
/**
 * For example, (?i)a(?-i)b matches "Ab" but not "AB".
 */
const switchedOff: TextKey = "A minus switches off what follows it: `(?-i)`.";
/**
 * Lacks a description, so each entry must bring one. Using satisfies checks the fields yet keeps
 * them known as present; a Partial annotation would make them optional.
 */
const restOfPattern = {
  title: "Flags from here on",
  example: { regex: "(?i)yes", flags: "g", testString: "«Yes», «yes», «YES»!" },
  keywords: "inline modifiers flags options switch insensitive",
} satisfies Partial<QuickrefEntry>;

/**
 * The closing parenthesis ends the effect: (?i:a)b matches "Ab" but not "AB".
 */
const groupDescription: readonly TextKey[] = [
  "Switches on flags within the group only.",
  "A minus switches off what follows it: `(?-i:...)`.",
];
/**
 * Complete but for token and flavors. The example skips "mr FOX" because " Fox" stands outside the
 * group and stays case-sensitive.
 */
const oneGroup = {
  title: "Flags for a group",
  description: groupDescription,
  example: { regex: "(?i:mr) Fox", flags: "g", testString: "«MR Fox», mr FOX" },
  keywords: "inline modifiers flags options switch insensitive scoped part",
} satisfies Partial<QuickrefEntry>;

/** Flags written in the pattern: for all that follows, then for one group. */
export const modifiers: readonly QuickrefEntry[] = [
  {
    ...restOfPattern,
    token: "(?imsxXU)",
    description:
      "Switches on flags for the rest of the pattern. In Python, only at the very start, and without X and U.",
    flavors: ["pcre", "python"],
  },
  {
    ...restOfPattern,
    token: "(?imsU)",
    description: [switchedOn, switchedOff],
    flavors: ["golang"],
  },
  {
    ...restOfPattern,
    token: "(?imsxduU)",
    description: [switchedOn, switchedOff],
    flavors: ["java"],
  },
  {
    ...restOfPattern,
    token: "(?aDaSaWaPaTaimnrsUxJxx)",
    description: [switchedOn, switchedOff],
    flavors: ["pcre2"],
  },
  {
    ...restOfPattern,
    token: "(?imsxn)",
    description: [switchedOn, switchedOff],
    flavors: ["dotnet"],
  },
  {
    ...restOfPattern,
    token: "(?imsUxRu)",
    description: [switchedOn, switchedOff],
    flavors: ["rust"],
  },
  { ...oneGroup, token: "(?imsxXU:...)", flavors: ["pcre", "python"] },
  { ...oneGroup, token: "(?aDaSaWaPaTaimnrsUxJxx:...)", flavors: ["pcre2"] },
  { ...oneGroup, token: "(?ims-ims:...)", flavors: ["javascript"] },
  { ...oneGroup, token: "(?imsU:...)", flavors: ["golang"] },
  { ...oneGroup, token: "(?imsxduU:...)", flavors: ["java"] },
  { ...oneGroup, token: "(?imsxn:...)", flavors: ["dotnet"] },
  { ...oneGroup, token: "(?imsUxRu:...)", flavors: ["rust"] },
];
