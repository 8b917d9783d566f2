import type { PackedMatchResult } from "../../engines/index.ts";
import { replaceLines, splitLines } from "./text-lines.ts";
import type { Transformation } from "./text-operations.ts";

/** What tells where matches lie. */
export type MatchPlaces = Pick<PackedMatchResult, "offsets" | "utf16Offsets" | "matchGroupOffsets">;

/**
 * Keeps the lines that a match touches, or the others. The break that ends a line belongs to it, and an
 * empty match at the very end of the text to the last line.
 */
export function filterLines(
  input: string,
  { offsets, utf16Offsets = offsets, matchGroupOffsets }: MatchPlaces,
  mode: "keep" | "remove",
  hasMatch: (line: string) => boolean = () => false,
): Transformation {
  const lines = splitLines(input);
  const ends = new Float64Array(lines.length);
  let length = 0;
  for (const [index, { text, separator }] of lines.entries()) {
    length += text.length + separator.length;
    ends[index] = length;
  }

  const isTouched = new Uint8Array(lines.length);
  const answers: boolean[] = [];
  const matchesAlone = (index: number) =>
    (answers[index] ??= hasMatch(lines[index]!.text + lines[index]!.separator));
  let line = 0;
  for (const entry of matchGroupOffsets.subarray(0, -1)) {
    const start = utf16Offsets[2 * entry]!;
    const end = utf16Offsets[2 * entry + 1]!;
    if (start === -1) continue;
    // Matches follow each other, in some engines from the last to the first: the next line is near.
    while (line > 0 && ends[line - 1]! > start) line -= 1;
    while (line < lines.length - 1 && ends[line]! <= start) line += 1;
    const touched = [line];
    while (line < lines.length - 1 && ends[line]! < end) touched.push(++line);
    // `user=[^ ]+` runs on into the next line, which nobody means: where lines match alone, only those count.
    const matching = touched.length > 1 ? touched.filter(matchesAlone) : touched;
    for (const index of matching.length > 0 ? matching : touched) isTouched[index] = 1;
  }

  const wanted = mode === "keep" ? 1 : 0;
  const kept = lines.filter((_, index) => isTouched[index] === wanted);
  const removed = lines.length - kept.length;
  return {
    output: replaceLines(input, lines, kept),
    effect: { type: "filtered", kept: kept.length, removed },
  };
}
