import { type CharSet, containsChar } from "./char-set.ts";
import { type GraphemeClass, graphemeClassSets } from "./properties.ts";
import { codePointAt, isHighSurrogate, isLowSurrogate, stepBack } from "./text.ts";

type CodePointClass = GraphemeClass | "other";

/** Printable ASCII, which joins nothing of its kind. */
function isPlain(unit: number | undefined): boolean {
  return unit !== undefined && unit >= 0x20 && unit < 0x7f;
}

function classOf(codePoint: number): CodePointClass {
  if (isPlain(codePoint)) return "other";
  for (const [name, set] of graphemeClassSets) if (containsChar(set, codePoint)) return name;
  return "other";
}

/** Which parts of a Hangul syllable can follow one. */
const HANGUL_FOLLOWERS: Partial<Record<CodePointClass, readonly CodePointClass[]>> = {
  hangulL: ["hangulL", "hangulV", "hangulLV", "hangulLVT"],
  hangulV: ["hangulV", "hangulT"],
  hangulLV: ["hangulV", "hangulT"],
  hangulT: ["hangulT"],
  hangulLVT: ["hangulT"],
};

/** Where the grapheme cluster that begins at a position ends. */
export function clusterEnd(text: Uint16Array, position: number): number {
  if (isPlain(text[position]) && isPlain(text[position + 1])) return position + 1;
  let codePoint = codePointAt(text, position);
  let end = position + (codePoint > 0xffff ? 2 : 1);
  if (codePoint === 0x0d && text[end] === 0x0a) return end + 1;
  let previous = classOf(codePoint);
  // Only a cluster that begins with a pictograph takes in those that a joiner adds.
  let inPictograph = previous === "pictograph";
  let indicators = previous === "regionalIndicator" ? 1 : 0;
  while (end < text.length && previous !== "control") {
    codePoint = codePointAt(text, end);
    const current = classOf(codePoint);
    const isMark = current === "extend" || current === "joiner";
    const joins =
      isMark ||
      (previous === "prepend" && current !== "control") ||
      HANGUL_FOLLOWERS[previous]?.includes(current) ||
      (previous === "joiner" && current === "pictograph" && inPictograph) ||
      (previous === "regionalIndicator" && current === previous && indicators % 2 === 1);
    if (!joins) break;
    inPictograph &&= isMark || current === "pictograph";
    if (current === "regionalIndicator") indicators++;
    end += codePoint > 0xffff ? 2 : 1;
    previous = current;
  }
  return end;
}

/**
 * Where a composed character of the set that begins at a position can end, the last place first. The code
 * points of a cluster count as the one that they compose to, if there is one.
 */
export function composedEnds(text: Uint16Array, position: number, set: CharSet): number[] {
  const codePoint = codePointAt(text, position);
  const single = position + (codePoint > 0xffff ? 2 : 1);
  let end = clusterEnd(text, position);
  if (end === single) return containsChar(set, codePoint) ? [end] : [];
  const ends: number[] = [];
  for (; end > single; end = stepBack(text, single, end)) {
    const composed = Array.from(
      String.fromCharCode(...text.subarray(position, end)).normalize("NFC"),
    );
    if (composed.length === 1 && containsChar(set, composed[0]!.codePointAt(0)!)) ends.push(end);
  }
  return ends;
}

/**
 * Whether `\b{g}` holds at a position. Java does not look around it but at the cluster that begins at
 * `reached`, where it last finished a part of a match, and takes any place behind that for a boundary.
 */
export function isClusterBoundary(text: Uint16Array, position: number, reached: number): boolean {
  if (position === 0 || position === text.length) return true;
  if (isHighSurrogate(text[position - 1]) && isLowSurrogate(text[position])) return false;
  if (reached >= text.length) throw new Error(`index ${reached}, length ${text.length}`);
  return clusterEnd(text, reached) <= position;
}
