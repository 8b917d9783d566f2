/*
 * Joins the lists of group constructs into one topic. The order of the spreads is the order of the
 * entries, here and in the categories built from this list, with plain groups first and settings
 * last.
 */
import type { QuickrefEntry } from "./entry.ts";
import { conditionals } from "./group-constructs/conditionals.ts";
import { groups } from "./group-constructs/groups.ts";
import { lookaround } from "./group-constructs/lookaround.ts";
import { modifiers } from "./group-constructs/modifiers.ts";
import { patternSettings } from "./group-constructs/pattern-settings.ts";
import { recursion } from "./group-constructs/recursion.ts";
import { verbs } from "./group-constructs/verbs.ts";

export const groupConstructs: readonly QuickrefEntry[] = [
  ...groups,
  ...modifiers,
  ...conditionals,
  ...recursion,
  ...lookaround,
  ...verbs,
  ...patternSettings,
];
