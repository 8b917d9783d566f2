import type { FOLDINGS } from "../source/operations.ts";
import { foldAsciiCase, foldCase } from "../unicode/case-folding.ts";
import { codePointAt } from "../unicode/text.ts";

/** Where the text that repeats a group's text at a position ends, or -1. */
export function referenceEnd(
  text: Uint16Array,
  start: number,
  end: number,
  position: number,
  folding: (typeof FOLDINGS)[number],
): number {
  const length = end - start;
  const fold = folding === "ascii" ? foldAsciiCase : foldCase;
  let wantedAt = start;
  let foundAt = position;
  // Java compares as many code points as the group has code units. Behind a surrogate pair it thus looks
  // beyond the group, and fails altogether at the end of the text.
  for (let left = length; left > 0; left--) {
    if (foundAt >= text.length) throw new Error(`index ${foundAt}, length ${text.length}`);
    const wanted = codePointAt(text, wantedAt);
    const found = codePointAt(text, foundAt);
    if (wanted !== found && fold(wanted) !== fold(found)) return -1;
    wantedAt += wanted > 0xffff ? 2 : 1;
    foundAt += found > 0xffff ? 2 : 1;
  }
  return position + length;
}
