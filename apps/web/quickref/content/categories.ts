/*
 * Gathers the entry lists of the topics into one table, keyed by category. Two further categories
 * are derived from the joined lists, so an entry added to a topic reaches them by itself.
 */
import { anchors } from "./anchors.ts";
import { characterClasses } from "./character-classes.ts";
import type { QuickrefEntry } from "./entry.ts";
import { flags } from "./flags.ts";
import { generalTokens } from "./general-tokens.ts";
import { groupConstructs } from "./group-constructs.ts";
import { metaSequences } from "./meta-sequences.ts";
import { quantifiers } from "./quantifiers.ts";
import { substitution } from "./substitution.ts";

/**
 * The order here is also the order of ALL_TOKENS. With `satisfies` the lists are checked while the
 * keys stay literal, which QuickrefCategory needs.
 */
const topics = {
  GENERAL_TOKENS: generalTokens,
  CHARACTER_CLASSES: characterClasses,
  META_SEQUENCES: metaSequences,
  GROUP_CONSTRUCTS: groupConstructs,
  QUANTIFIERS: quantifiers,
  ANCHORS: anchors,
  FLAGS_MODIFIERS: flags,
  SUBSTITUTION: substitution,
} satisfies Record<string, readonly QuickrefEntry[]>;

/**
 * Joining keeps the same entry objects, so an entry can be recognised by identity in every
 * category that holds it.
 */
const allTokens = Object.values(topics).flat();

/** The entries of each category. A token may stand in several of them, and twice in one. */
export const quickrefEntries = {
  ALL_TOKENS: allTokens,
  COMMON_TOKENS: allTokens.filter(({ basic }) => basic),
  ...topics,
} satisfies Record<string, readonly QuickrefEntry[]>;

export type QuickrefCategory = keyof typeof quickrefEntries;
