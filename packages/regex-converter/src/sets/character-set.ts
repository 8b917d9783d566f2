import type { UnicodePropertyKind } from "@sievelab/regex-parser";
import { canonicalName } from "./property-names.ts";

/** The first and the last code point. */
export type CodePointRange = readonly [first: number, last: number];

export interface PropertyName {
  kind: UnicodePropertyKind;
  name: string;
}

/** Characters: those in a range or with a property, or, when negated, all others. */
export interface CharacterSet {
  ranges: readonly CodePointRange[];
  properties: readonly PropertyName[];
  negated: boolean;
}

export const emptySet: CharacterSet = { ranges: [], properties: [], negated: false };

export function rangesSet(...ranges: CodePointRange[]): CharacterSet {
  return { ...emptySet, ranges };
}

export function categoriesSet(...names: string[]): CharacterSet {
  return { ...emptySet, properties: names.map((name) => ({ kind: "category", name })) };
}

export function negate(set: CharacterSet, isNegated = true): CharacterSet {
  return isNegated ? { ...set, negated: !set.negated } : set;
}

/** All members together; none where a negated one is among several. */
export function unite(sets: readonly CharacterSet[]): CharacterSet | undefined {
  const [first, ...others] = sets;
  if (!first) return emptySet;
  if (others.length === 0) return first;
  if (sets.some(({ negated }) => negated)) return undefined;
  return {
    ranges: sets.flatMap(({ ranges }) => ranges),
    properties: sets.flatMap(({ properties }) => properties),
    negated: false,
  };
}

/** Sorts ranges and joins those that overlap or touch. */
export function mergeRanges(ranges: readonly CodePointRange[]): CodePointRange[] {
  const merged: CodePointRange[] = [];
  for (const [first, last] of [...ranges].sort((a, b) => a[0] - b[0])) {
    const previous = merged.at(-1);
    if (previous && first <= previous[1] + 1) {
      merged[merged.length - 1] = [previous[0], Math.max(previous[1], last)];
    } else {
      merged.push([first, last]);
    }
  }
  return merged;
}

/** The parts of some ranges that lie inside other ones, or outside them. */
export function cutRanges(
  ranges: readonly CodePointRange[],
  others: readonly CodePointRange[],
  keeps: "inside" | "outside",
): CodePointRange[] {
  const parts: CodePointRange[] = [];
  const merged = mergeRanges(others);
  for (const [first, last] of mergeRanges(ranges)) {
    let rest = first;
    for (const [otherFirst, otherLast] of merged) {
      if (otherLast < rest || otherFirst > last) continue;
      if (keeps === "inside") {
        parts.push([Math.max(first, otherFirst), Math.min(last, otherLast)]);
      } else if (otherFirst > rest) {
        parts.push([rest, otherFirst - 1]);
      }
      rest = otherLast + 1;
    }
    if (keeps === "outside" && rest <= last) parts.push([rest, last]);
  }
  return parts;
}

const propertyTests = new Map<string, RegExp | undefined>();

/** Tells the characters with a property, if JavaScript knows it. */
export function getPropertyTest(name: string): RegExp | undefined {
  if (!propertyTests.has(name)) {
    let test: RegExp | undefined;
    try {
      test = new RegExp(`\\p{${name}}`, "u");
    } catch {
      // It has another name there, or none.
    }
    propertyTests.set(name, test);
  }
  return propertyTests.get(name);
}

/** Whether a character is in a set. */
export function holdsCharacter(
  { ranges, properties, negated }: CharacterSet,
  character: string,
): boolean {
  const codePoint = character.codePointAt(0) ?? 0;
  const isListed =
    ranges.some(([first, last]) => codePoint >= first && codePoint <= last) ||
    properties.some(({ name }) => getPropertyTest(name)?.test(character));
  return isListed !== negated;
}

/** Whether two sets are known to hold the same characters. */
export function setsEqual(a: CharacterSet | undefined, b: CharacterSet | undefined): boolean {
  if (!a || !b || a.negated !== b.negated) return false;
  return describeSet(a) === describeSet(b);
}

function describeSet({ ranges, properties }: CharacterSet): string {
  const names = new Set(
    properties.map((property) => `${property.kind} ${canonicalName(property)}`),
  );
  return `${mergeRanges(ranges).join(" ")} ${[...names].sort().join(" ")}`;
}
