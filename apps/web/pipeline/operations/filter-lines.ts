import type { PackedMatchResult } from "../../engines/index.ts";
import { replaceLines, splitLines } from "./text-lines.ts";
import type { Transformation } from "./text-operations.ts";

/** What tells where matches lie. */
export type MatchPlaces = Pick<PackedMatchResult, "offsets" | "utf16Offsets" | "matchGroupOffsets">;

/**
 * Keeps the lines that a match touches, or the others. White space at a match's ends counts only if there
 * is nothing else: by `\s+#` nobody means the line before a comment. The break that ends a line belongs to
 * it, and an empty match at the very end of the text to the last line.
 */
export function filterLines(
  input: string,
  { offsets, utf16Offsets = offsets, matchGroupOffsets }: MatchPlaces,
  mode: "keep" | "remove",
): Transformation {
  const lines = splitLines(input);
  const ends = new Float64Array(lines.length);
  let length = 0;
  for (const [index, { text, separator }] of lines.entries()) {
    length += text.length + separator.length;
    ends[index] = length;
  }

  const isTouched = new Uint8Array(lines.length);
  let line = 0;
  for (const entry of matchGroupOffsets.subarray(0, -1)) {
    let start = utf16Offsets[2 * entry]!;
    let end = utf16Offsets[2 * entry + 1]!;
    if (start === -1) continue;
    const match = input.slice(start, end);
    const visible = match.trim();
    if (visible !== "") {
      start += match.indexOf(visible);
      end = start + visible.length;
    }
    // Matches follow each other, in some engines from the last to the first: the next line is near.
    while (line > 0 && ends[line - 1]! > start) line -= 1;
    while (line < lines.length - 1 && ends[line]! <= start) line += 1;
    isTouched[line] = 1;
    while (line < lines.length - 1 && ends[line]! < end) isTouched[++line] = 1;
  }

  const wanted = mode === "keep" ? 1 : 0;
  const kept = lines.filter((_, index) => isTouched[index] === wanted);
  const removed = lines.length - kept.length;
  return {
    output: replaceLines(input, lines, kept),
    effect: { type: "filtered", kept: kept.length, removed },
  };
}
