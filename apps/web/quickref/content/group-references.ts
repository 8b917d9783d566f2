import type { QuickrefEntry } from "./entry.ts";

/** For the notations that match again what a named group matched. */
export const textOfNamedGroup = {
  title: "Same text as a named group",
  description: "Matches again what the group with that name matched.",
  keywords: "same again repeated named backreference backref",
  alsoCalled: ["Named Backreference"],
} satisfies Partial<QuickrefEntry>;

/** For the notations that run the pattern of a named group again. */
export const patternOfNamedGroup = {
  title: "Pattern of a named group again",
  description:
    "Runs the pattern of the group with that name here, so it may match other text than " +
    "the group did.",
  keywords: "subroutine call reuse pattern named recursion",
} satisfies Partial<QuickrefEntry>;
