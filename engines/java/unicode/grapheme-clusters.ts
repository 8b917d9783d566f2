import { type CharSet, containsChar } from "./char-set.ts";
import { type GraphemeClass, graphemeClassSets } from "./properties.ts";
import { codePointAt, isHighSurrogate, isLowSurrogate, stepBack } from "./text.ts";

type CodePointClass = GraphemeClass | "other";

function classOf(codePoint: number): CodePointClass {
  if (codePoint >= 0x20 && codePoint < 0x7f) return "other";
  for (const [name, set] of graphemeClassSets) if (containsChar(set, codePoint)) return name;
  return "other";
}

/** Which Hangul syllable parts join which. */
const HANGUL_JOINTS: ReadonlySet<string> = new Set([
  "hangulL hangulL",
  "hangulL hangulV",
  "hangulL hangulLV",
  "hangulL hangulLVT",
  "hangulV hangulV",
  "hangulV hangulT",
  "hangulLV hangulV",
  "hangulLV hangulT",
  "hangulT hangulT",
  "hangulLVT hangulT",
]);

/** Where the grapheme cluster that begins at a position ends. */
export function clusterEnd(text: Uint16Array, position: number): number {
  let codePoint = codePointAt(text, position);
  let end = position + (codePoint > 0xffff ? 2 : 1);
  if (codePoint === 0x0d && text[end] === 0x0a) return end + 1;
  let previous = classOf(codePoint);
  // Only a cluster that begins with a pictograph takes in those that a joiner adds.
  let inPictograph = previous === "pictograph";
  let indicators = previous === "regionalIndicator" ? 1 : 0;
  while (end < text.length) {
    codePoint = codePointAt(text, end);
    const current = classOf(codePoint);
    const joins =
      previous !== "control" &&
      current !== "control" &&
      (current === "extend" ||
        current === "joiner" ||
        previous === "prepend" ||
        HANGUL_JOINTS.has(`${previous} ${current}`) ||
        (previous === "joiner" && current === "pictograph" && inPictograph) ||
        (previous === "regionalIndicator" && current === previous && indicators % 2 === 1));
    if (!joins) break;
    if (current !== "pictograph" && current !== "extend" && current !== "joiner")
      inPictograph = false;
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
