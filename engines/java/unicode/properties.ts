import { type CharSet, containsChar, NO_CHARS } from "./char-set.ts";
import tables from "./unicode-tables.json";

/** Reads a set that UnicodeTables.java wrote: alternating run lengths in base 36. */
function readSet(runs: string): CharSet {
  if (runs === "") return NO_CHARS;
  const flips: number[] = [];
  let codePoint = 0;
  for (const run of runs.split(" ")) {
    codePoint += Number.parseInt(run, 36);
    if (codePoint < 0x110000) flips.push(codePoint);
  }
  return flips;
}

const properties = new Map(Object.entries(tables.properties));
const readProperties = new Map<string, CharSet>();

/** The set that `\p{name}` stands for without flags, for every name but those of scripts and blocks. */
export function propertySet(name: string): CharSet | undefined {
  const known = readProperties.get(name);
  if (known) return known;
  const runs = properties.get(name);
  if (runs === undefined) return undefined;
  const set = runs.startsWith("=") ? propertySet(runs.slice(1)) : readSet(runs);
  if (set) readProperties.set(name, set);
  return set;
}

/** A set whose name is known to be in the tables. */
export function knownPropertySet(name: string): CharSet {
  const set = propertySet(name);
  if (!set) throw new Error(`The Unicode tables lack ${name}`);
  return set;
}

/** The sets of a table whose keys hold several names each, joined with "|". */
function byEveryName(table: Record<string, string>): (name: string) => CharSet | undefined {
  let sets: Map<string, string> | undefined;
  return (name) => {
    sets ??= new Map(
      Object.entries(table).flatMap(([names, runs]) =>
        names.split("|").map((name) => [name, runs]),
      ),
    );
    const runs = sets.get(name.toUpperCase());
    return runs === undefined ? undefined : readSet(runs);
  };
}

export const scriptSet = byEveryName(tables.scripts);
export const blockSet = byEveryName(tables.blocks);

/** The name of Java's constant for the block that a code point lies in, such as BASIC_LATIN. */
export function blockNameAt(codePoint: number): string | undefined {
  for (const [names, runs] of Object.entries(tables.blocks)) {
    if (containsChar(readSet(runs), codePoint)) return names.split("|")[0];
  }
  return undefined;
}

const graphemeClassNames = Object.keys(tables.graphemeClasses) as GraphemeClass[];

export type GraphemeClass = keyof typeof tables.graphemeClasses;

export const graphemeClassSets: readonly [GraphemeClass, CharSet][] = graphemeClassNames.map(
  (name) => [name, readSet(tables.graphemeClasses[name])],
);

type CaseMapping = ReadonlyMap<number, number>;

/** Reads "gap,length,difference" runs; code points that map to themselves are left out. */
function readMapping(runs: string): CaseMapping {
  const mapping = new Map<number, number>();
  let codePoint = 0;
  for (const run of runs.split(" ")) {
    const [gap, length, difference] = run.split(",").map((part) => Number.parseInt(part, 36));
    codePoint += gap!;
    for (const end = codePoint + length!; codePoint < end; codePoint++) {
      mapping.set(codePoint, codePoint + difference!);
    }
  }
  return mapping;
}

let upperCase: CaseMapping | undefined;
let lowerCase: CaseMapping | undefined;

export function toUpperCase(codePoint: number): number {
  upperCase ??= readMapping(tables.upperCase);
  return upperCase.get(codePoint) ?? codePoint;
}

export function toLowerCase(codePoint: number): number {
  lowerCase ??= readMapping(tables.lowerCase);
  return lowerCase.get(codePoint) ?? codePoint;
}

/** Every code point that has another upper or lower case, some of them twice. */
export function casedCodePoints(): number[] {
  return [tables.upperCase, tables.lowerCase].flatMap((runs) => [...readMapping(runs).keys()]);
}
