import { caseVariants, foldCase } from "../unicode/case-folding.ts";
import {
  type CharSet,
  charRange,
  charSetOf,
  containsChar,
  overlaps,
  singleChar,
  union,
} from "../unicode/char-set.ts";
import { toUpperCase } from "../unicode/properties.ts";
import { Flag } from "./flags.ts";
import type { PatternReader } from "./pattern-reader.ts";

const PAIRS_AND_HALVES: CharSet = [0xd800, 0xe000, 0x10000];
const ASCII_LETTERS: CharSet = [0x41, 0x5b, 0x61, 0x7b];

/** Whether a code point is a surrogate pair in UTF-16, or half of one. */
export function isPairOrHalf(codePoint: number): boolean {
  return codePoint > 0xffff || (codePoint & 0xf800) === 0xd800;
}

/** What a literal code point matches under the flags. */
export function literalSet(codePoint: number, reader: PatternReader): CharSet {
  if (!reader.has(Flag.CASE_INSENSITIVE)) return singleChar(codePoint);
  if (!reader.has(Flag.UNICODE_CASE)) {
    return containsChar(ASCII_LETTERS, codePoint)
      ? charSetOf([codePoint, codePoint ^ 0x20])
      : singleChar(codePoint);
  }
  // Java looks no further when the upper case form has no lower case, so \u00df does not match \u1e9e.
  if (foldCase(codePoint) === toUpperCase(codePoint)) return singleChar(codePoint);
  return charSetOf([codePoint, ...(caseVariants().get(foldCase(codePoint)) ?? [])]);
}

/** What a range of a class matches under the flags: a code point, its upper case or its folded form is in it. */
export function rangeSet(first: number, last: number, reader: PatternReader): CharSet {
  const range = charRange(first, last);
  const isCaseless = reader.has(Flag.CASE_INSENSITIVE);
  if (isCaseless || overlaps(range, PAIRS_AND_HALVES)) reader.hasWideSet = true;
  if (!isCaseless) return range;
  const added: number[] = [];
  if (reader.has(Flag.UNICODE_CASE)) {
    for (const [folded, group] of caseVariants()) {
      for (const codePoint of group) {
        if (containsChar(range, folded) || containsChar(range, toUpperCase(codePoint))) {
          added.push(codePoint);
        }
      }
    }
  } else {
    for (let letter = 0x41; letter <= 0x7a; letter++) {
      const isLetter = containsChar(ASCII_LETTERS, letter);
      if (isLetter && containsChar(range, letter ^ 0x20)) added.push(letter);
    }
  }
  return union(range, charSetOf(added));
}
