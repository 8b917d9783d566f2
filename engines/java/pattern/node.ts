import type { CharSet } from "../unicode/char-set.ts";

export type RepeatMode = "greedy" | "lazy" | "possessive";

/** How a back reference compares letters. */
export type Folding = "none" | "ascii" | "unicode";

/** Conditions on a place in the text. */
export type Assertion =
  | "textStart"
  | "lineStart"
  | "unixLineStart"
  | "textEnd"
  | "textOrLastLineEnd"
  | "unixTextOrLastLineEnd"
  | "lineEnd"
  | "unixLineEnd"
  | "wordBoundary"
  | "noWordBoundary"
  | "unicodeWordBoundary"
  | "noUnicodeWordBoundary"
  | "clusterBoundary"
  | "lastMatchEnd";

/** What a pattern means. */
export type Node =
  | { readonly kind: "set"; readonly set: CharSet }
  /** A class that compares composed characters: it also matches a letter with its marks. */
  | { readonly kind: "composedSet"; readonly set: CharSet }
  | { readonly kind: "sequence"; readonly items: readonly Node[] }
  | { readonly kind: "alternatives"; readonly branches: readonly Node[] }
  /** `number` is 0 for a group that does not capture. */
  | { readonly kind: "group"; readonly number: number; readonly body: Node }
  | { readonly kind: "atomic"; readonly body: Node }
  | {
      readonly kind: "repeat";
      readonly body: Node;
      readonly min: number;
      readonly max: number;
      readonly mode: RepeatMode;
    }
  | { readonly kind: "lookahead"; readonly negative: boolean; readonly body: Node }
  | {
      readonly kind: "lookbehind";
      readonly negative: boolean;
      readonly body: Node;
      readonly shortest: number;
      readonly longest: number;
      /** Whether the lengths count code points, not UTF-16 code units. */
      readonly countsCodePoints: boolean;
    }
  | { readonly kind: "backReference"; readonly group: number; readonly folding: Folding }
  | { readonly kind: "assertion"; readonly assertion: Assertion }
  /** `\R` */
  | { readonly kind: "lineBreak" }
  /** `\X` */
  | { readonly kind: "cluster" };

export const EMPTY: Node = { kind: "sequence", items: [] };

/** The bound of `*` and `+`, which Java's own arithmetic treats as a number. */
export const UNBOUNDED = 0x7fffffff;
