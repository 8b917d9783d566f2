import type { Assertion } from "../pattern/node.ts";
import type { SetTable } from "../program/set-table.ts";

/**
 * The instructions of the matching machine. Each is one number, followed by its operands: a "set" is a
 * number from the set table, a "target" an index into the code, a "slot" an index into the machine's
 * slots.
 *
 * A "choice" is an entry on the machine's stack from which it goes on when a later instruction fails.
 */
export const Operation = {
  // The search
  /** The lowest choice leads here: nothing matches at this start. */
  GIVE_UP: 0,
  MATCH: 1,
  FAIL: 2,

  // Characters
  /** unit */
  UNIT: 3,
  /** count, unit… */
  UNITS: 4,
  /** set */
  SET: 5,
  /** set, count */
  SET_TIMES: 6,
  /** set, most: takes as many as there are and gives none back */
  SET_POSSESSIVE: 7,
  /** set, most, set of what follows: takes as many as there are; what comes next is SET_GREEDY_BACK */
  SET_GREEDY: 8,
  /** set, set of what follows: gives one back */
  SET_GREEDY_BACK: 9,
  /** set, most, set of what follows: takes as few as possible; what comes next is SET_LAZY_MORE */
  SET_LAZY: 10,
  /** set, set of what follows: takes one more */
  SET_LAZY_MORE: 11,
  LINE_BREAK: 12,
  CLUSTER: 13,
  /** set: a code point, or several that are one when composed */
  COMPOSED_SET: 14,
  /** group's first slot, index in FOLDINGS */
  BACK_REFERENCE: 15,

  // Conditions
  /** index in ASSERTIONS */
  ASSERT: 16,
  /** set of word characters below U+0300, index in ASSERTIONS: as ASSERT, for a boundary of words */
  WORD_BOUNDARY: 17,

  // Ways
  /** target */
  JUMP: 18,
  /** target: goes on behind, with the target as a choice */
  FORK: 19,
  /** set, target, target's set: as FORK, but leaves out a way whose set lacks the next code point */
  FORK_BY_SET: 20,
  /** set, target: goes on behind if the set has the next code point, else at the target */
  BRANCH_BY_SET: 21,

  // Groups
  /** slot */
  MARK_POSITION: 22,
  /** slot: as MARK_POSITION, but failing brings back the old value */
  SAVE_POSITION: 23,
  /** group's first slot, slot with the start */
  CAPTURE: 24,
  /**
   * group's first slot, first of two slots to keep it in, count slot, min: keeps what the group has now,
   * unless something is kept already or there were no more than `min` rounds
   */
  KEEP_CAPTURE: 25,
  /** group's first slot, first of the two slots: gives the group back what was kept, if anything */
  RESTORE_CAPTURE: 26,

  // Loops
  /** count slot, start slot */
  LOOP_START: 27,
  /**
   * count slot, start slot, min, max, target behind the loop, how many rounds may be empty; what comes next
   * is LOOP_ROUND
   */
  LOOP_GREEDY: 28,
  /** as LOOP_GREEDY */
  LOOP_LAZY: 29,
  /** count slot, start slot: counts a round that begins here */
  LOOP_ROUND: 30,
  /** count slot, start slot, min: fails after an empty round beyond `min` */
  EXPECT_PROGRESS: 31,
  /** slot, number: fails when the search has been here at the same position since FORGET_VISITS */
  VISIT: 32,
  /** count slot, start slot, min: leaves out the VISIT behind it after an empty round and below `min` */
  SKIP_VISIT: 33,
  /** slot: what VISIT remembers for this slot no longer holds */
  FORGET_VISITS: 34,

  // Parts that are final by themselves, and looking around
  /** slot: remembers which choices there are */
  MARK_CHOICES: 35,
  /** slot: drops the choices made since MARK_CHOICES */
  COMMIT: 36,
  /** slot: drops them and fails */
  COMMIT_AND_FAIL: 37,
  /** such a part ends here */
  NOTE_END: 38,
  /** slot: goes back to a marked position */
  RETURN_TO: 39,
  /** slot: fails elsewhere than at a marked position */
  EXPECT_POSITION: 40,
  /** distance: goes back in the text */
  STEP_BACK: 41,
  /** slot for the lowest start, least, most, in code points or not: how far back the body may begin */
  LOOK_BACK: 42,
  /** slot with the lowest start, in code points or not: begins here or, as a choice, further back */
  LOOK_BACK_MORE: 43,
} as const;

/** Stands for a set that is not known. */
export const ANY_SET = -1;

export const FOLDINGS = ["none", "ascii", "unicode"] as const;

export const ASSERTIONS: readonly Assertion[] = [
  "wordBoundary",
  "noWordBoundary",
  "unicodeWordBoundary",
  "noUnicodeWordBoundary",
  "textStart",
  "lineStart",
  "unixLineStart",
  "textEnd",
  "textOrLastLineEnd",
  "unixTextOrLastLineEnd",
  "lineEnd",
  "unixLineEnd",
  "clusterBoundary",
  "lastMatchEnd",
];

/** Where a match can begin at all; each has one operand. */
export const Start = {
  ANYWHERE: 0,
  /** unit: only where it stands */
  UNIT: 1,
  /** set: only at a code point of it */
  SET: 2,
  TEXT_START: 3,
  LINE_START: 4,
} as const;

export interface Program {
  readonly code: Int32Array;
  readonly table: SetTable;
  readonly slotCount: number;
  /** How many slots, from the first on, must hold -1 when a search begins. */
  readonly clearSlotCount: number;
  /** Including the whole match, whose place is in the first two slots. */
  readonly groupCount: number;
  /** The slot for VISIT instructions outside of all parts that have their own, or -1. */
  readonly visitSlot: number;
  /** How many VISIT instructions there are. */
  readonly visitCount: number;
  /** One of `Start` and its operand. */
  readonly start: readonly [kind: number, operand: number];
  /** Whether the search, after failing in front of a surrogate pair, goes on behind it. */
  readonly skipsPairs: boolean;
}
