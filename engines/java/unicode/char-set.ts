/**
 * A set of code points as the sorted list of those at which membership flips: from the first one on
 * code points are inside, from the second on outside, and so on. A list of odd length reaches to the end.
 */
export type CharSet = readonly number[];

const CODE_POINT_END = 0x110000;

export const NO_CHARS: CharSet = [];
export const ALL_CHARS: CharSet = [0];

/** The code points from `first` to `last`, both included. */
export function charRange(first: number, last: number): CharSet {
  return last + 1 >= CODE_POINT_END ? [first] : [first, last + 1];
}

export function singleChar(codePoint: number): CharSet {
  return charRange(codePoint, codePoint);
}

export function charSetOf(codePoints: readonly number[]): CharSet {
  const flips: number[] = [];
  for (const codePoint of [...new Set(codePoints)].sort((a, b) => a - b)) {
    if (flips.at(-1) === codePoint) flips.pop();
    else flips.push(codePoint);
    if (codePoint + 1 < CODE_POINT_END) flips.push(codePoint + 1);
  }
  return flips;
}

export function complement(set: CharSet): CharSet {
  return set[0] === 0 ? set.slice(1) : [0, ...set];
}

export function union(a: CharSet, b: CharSet): CharSet {
  return a.length === 0 ? b : b.length === 0 ? a : combine(a, b, 1);
}

/** Merges pairs, then pairs of pairs, which takes far less time than one after the other. */
export function unionAll(sets: readonly CharSet[]): CharSet {
  let merged = sets;
  while (merged.length > 1) {
    const half: CharSet[] = [];
    for (let index = 0; index < merged.length; index += 2) {
      half.push(union(merged[index]!, merged[index + 1] ?? NO_CHARS));
    }
    merged = half;
  }
  return merged[0] ?? NO_CHARS;
}

export function intersection(a: CharSet, b: CharSet): CharSet {
  return a.length === 0 || b.length === 0 ? NO_CHARS : combine(a, b, 2);
}

/** The code points that at least `needed` of the two sets contain. */
function combine(a: CharSet, b: CharSet, needed: 1 | 2): CharSet {
  const flips: number[] = [];
  let indexA = 0;
  let indexB = 0;
  let inside = false;
  while (indexA < a.length || indexB < b.length) {
    const at = Math.min(a[indexA] ?? CODE_POINT_END, b[indexB] ?? CODE_POINT_END);
    if (a[indexA] === at) indexA++;
    if (b[indexB] === at) indexB++;
    if ((indexA & 1) + (indexB & 1) >= needed === inside) continue;
    inside = !inside;
    flips.push(at);
  }
  return flips;
}

export function overlaps(a: CharSet, b: CharSet): boolean {
  return intersection(a, b).length > 0;
}

export function containsChar(set: CharSet, codePoint: number): boolean {
  let low = 0;
  let high = set.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (set[middle]! <= codePoint) low = middle + 1;
    else high = middle;
  }
  return (low & 1) === 1;
}

/** The only code point of the set, or -1 when it has none or more. */
export function onlyChar(set: CharSet): number {
  const first = set[0];
  if (first === undefined || set.length > 2) return -1;
  return (set[1] ?? CODE_POINT_END) === first + 1 ? first : -1;
}
