import { diff } from "@codemirror/merge";

/** Where the numbers end that can stand for a sign by themselves. */
const MOST_SIGNS = 0xd800;
/** From here on the search is less thorough: how many lines may differ, and milliseconds. */
const repeatedLinesDiff = { scanLimit: 1000, timeout: 300 };

/** A stretch of lines in each of two texts. */
interface Block {
  fromA: number;
  toA: number;
  fromB: number;
  toB: number;
}

/**
 * Finds lines that two texts share in the same order: for each line of the second one its place in the
 * first, or -1. The time it takes hardly grows faster than the texts.
 */
export function matchLines(linesA: readonly string[], linesB: readonly string[]): Int32Array {
  const numbers = new Map<string, number>();
  const toNumber = (line: string) => {
    const number = numbers.get(line) ?? numbers.size;
    numbers.set(line, number);
    return number;
  };
  const a = Int32Array.from(linesA, toNumber);
  const b = Int32Array.from(linesB, toNumber);
  const places = new Int32Array(b.length).fill(-1);
  // Not by calls of itself, of which there can be too many.
  const open: Block[] = [{ fromA: 0, toA: a.length, fromB: 0, toB: b.length }];
  for (let block = open.pop(); block; block = open.pop()) {
    const rest = matchEnds(a, b, block, places);
    if (rest.fromA === rest.toA || rest.fromB === rest.toB) continue;
    if (matchAll(a, b, rest, places)) continue;
    const parts = matchUniqueLines(a, b, rest, places);
    if (parts.length > 0) open.push(...parts);
    else if (numbers.size < MOST_SIGNS) matchRepeatedLines(a, b, rest, places);
  }
  return places;
}

/** Gives what is left between the lines that both begin and end with. */
function matchEnds(a: Int32Array, b: Int32Array, block: Block, places: Int32Array): Block {
  let { fromA, toA, fromB, toB } = block;
  while (fromA < toA && fromB < toB && a[fromA] === b[fromB]) places[fromB++] = fromA++;
  while (fromA < toA && fromB < toB && a[toA - 1] === b[toB - 1]) places[--toB] = --toA;
  return { fromA, toA, fromB, toB };
}

/** Succeeds where lines were only left out, or only added: what layers do as a rule. */
function matchAll(a: Int32Array, b: Int32Array, block: Block, places: Int32Array): boolean {
  const { fromA, toA, fromB, toB } = block;
  const isShorter = toB - fromB < toA - fromA;
  const [few, fewFrom, fewTo] = isShorter ? [b, fromB, toB] : [a, fromA, toA];
  const [many, manyFrom, manyTo] = isShorter ? [a, fromA, toA] : [b, fromB, toB];
  const found = new Int32Array(fewTo - fewFrom);
  let next = fewFrom;
  for (let index = manyFrom; index < manyTo && next < fewTo; index++) {
    if (many[index] === few[next]) found[next++ - fewFrom] = index;
  }
  if (next < fewTo) return false;
  for (const [offset, index] of found.entries()) {
    if (isShorter) places[fromB + offset] = index;
    else places[index] = fromA + offset;
  }
  return true;
}

/**
 * Matches the lines that each side has exactly once, as many of them as come in the same order. Gives
 * the blocks between them.
 */
function matchUniqueLines(a: Int32Array, b: Int32Array, block: Block, places: Int32Array): Block[] {
  const { fromA, toA, fromB, toB } = block;
  const onlyPlaces = findOnlyPlaces(a, fromA, toA);
  const shared: [placeA: number, placeB: number][] = [];
  for (const [line, placeB] of findOnlyPlaces(b, fromB, toB)) {
    const placeA = onlyPlaces.get(line) ?? -1;
    if (placeA !== -1 && placeB !== -1) shared.push([placeA, placeB]);
  }
  const parts: Block[] = [];
  let before = { fromA, fromB };
  for (const [placeA, placeB] of findLongestRise(shared)) {
    places[placeB] = placeA;
    parts.push({ ...before, toA: placeA, toB: placeB });
    before = { fromA: placeA + 1, fromB: placeB + 1 };
  }
  return parts.length > 0 ? [...parts, { ...before, toA, toB }] : [];
}

/** The place of each line, in the order of the text; -1 for one that comes again. */
function findOnlyPlaces(lines: Int32Array, from: number, to: number): Map<number, number> {
  const places = new Map<number, number>();
  for (let index = from; index < to; index++) {
    const line = lines[index]!;
    places.set(line, places.has(line) ? -1 : index);
  }
  return places;
}

/** Leaves out as few pairs as it can, so that the first places rise as the second ones do. */
function findLongestRise(pairs: readonly [number, number][]): [number, number][] {
  // By the length of a rise: the pair with which the lowest one of that length ends.
  const ends: number[] = [];
  const previous = new Int32Array(pairs.length);
  for (const [index, [place]] of pairs.entries()) {
    let low = 0;
    let high = ends.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (pairs[ends[middle]!]![0] < place) low = middle + 1;
      else high = middle;
    }
    previous[index] = ends[low - 1] ?? -1;
    ends[low] = index;
  }
  const rise: [number, number][] = [];
  for (let index = ends.at(-1) ?? -1; index !== -1; index = previous[index]!) {
    rise.push(pairs[index]!);
  }
  return rise.reverse();
}

/** Compares lines of which each comes several times, as if each were a sign of a text. */
function matchRepeatedLines(
  a: Int32Array,
  b: Int32Array,
  { fromA, toA, fromB, toB }: Block,
  places: Int32Array,
): void {
  const toSigns = (lines: Int32Array) =>
    Array.from(lines, (line) => String.fromCharCode(line)).join("");
  const signsA = toSigns(a.subarray(fromA, toA));
  const signsB = toSigns(b.subarray(fromB, toB));
  let next = { fromA: 0, fromB: 0 };
  const end = { fromA: signsA.length, toA: 0, fromB: signsB.length, toB: 0 };
  for (const change of [...diff(signsA, signsB, repeatedLinesDiff), end]) {
    for (let index = next.fromB; index < change.fromB; index++) {
      places[fromB + index] = fromA + next.fromA + index - next.fromB;
    }
    next = { fromA: change.toA, fromB: change.toB };
  }
}
