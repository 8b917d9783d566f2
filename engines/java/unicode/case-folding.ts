import { casedCodePoints, toLowerCase, toUpperCase } from "./properties.ts";

/** The form in which two code points are equal when case does not matter, as Java compares them. */
export function foldCase(codePoint: number): number {
  return toLowerCase(toUpperCase(codePoint));
}

export function foldAsciiCase(codePoint: number): number {
  return codePoint >= 0x41 && codePoint <= 0x5a ? codePoint + 0x20 : codePoint;
}

let variants: ReadonlyMap<number, readonly number[]> | undefined;

/** The code points that are equal when case does not matter, by their common folded form. */
export function caseVariants(): ReadonlyMap<number, readonly number[]> {
  if (variants) return variants;
  const groups = new Map<number, number[]>();
  for (const codePoint of new Set(casedCodePoints())) {
    const folded = foldCase(codePoint);
    const group = groups.get(folded);
    if (group) group.push(codePoint);
    else groups.set(folded, [codePoint]);
  }
  variants = groups;
  return groups;
}
