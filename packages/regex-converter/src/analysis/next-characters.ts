import { lineTerminatorCodeUnits, type Token } from "@sievelab/regex-parser";
import { type CharacterSet, getPropertyTest, type PropertyName } from "../sets/character-set.ts";
import { getLiteralCodePoint, getMemberSet } from "../sets/token-sets.ts";

/**
 * The characters that may stand at a place, as bits: one for each of ASCII, one for all others together, one more for the
 * halves of those beyond U+FFFF, and one that says that the pattern may have ended.
 *
 * A bit too many only means that something is taken for open that is not.
 */
export type NextCharacters = bigint;

const OTHERS = 128;
const HALVES = 129;
/** What a half of a character beyond U+FFFF begins with, where an engine reads it as two. */
const LOW_HALF = 0xde00;

export const none: NextCharacters = 0n;
export const anyCharacter: NextCharacters = (1n << 130n) - 1n;
export const others: NextCharacters = 1n << BigInt(OTHERS);
export const halves: NextCharacters = 1n << BigInt(HALVES);
/** The pattern has matched, whatever stands behind. */
export const patternEnd: NextCharacters = 1n << 130n;

export function overlap(a: NextCharacters, b: NextCharacters): boolean {
  return (a & b & anyCharacter) !== 0n;
}

/** The letters of ASCII and their like, by code and by whether case is ignored. */
const knownLiterals = new Map<number, NextCharacters>();

/** The characters with which a token can begin that always takes one. */
export function getFirstCharacters(token: Token): NextCharacters {
  const ignoresCase = token.stateData.flags.current.includes("i");
  const code = getLiteralCodePoint(token) ?? OTHERS;
  const key = ignoresCase ? -1 - code : code;
  let characters = code < OTHERS ? knownLiterals.get(key) : undefined;
  if (characters === undefined) {
    const set = getMemberSet(token);
    characters = set ? toCharacters(set) : anyCharacter;
    if (ignoresCase) characters = addOtherCase(characters);
    if (code < OTHERS) knownLiterals.set(key, characters);
  }
  return characters;
}

/** What may stand behind the end of a line or of the text. */
export function getLineEnds({ stateData }: Token): NextCharacters {
  return toCharacters({
    ranges: lineTerminatorCodeUnits(stateData.tables.lineTerminators).map((unit) => [unit, unit]),
    properties: [],
    negated: false,
  });
}

function toCharacters({ ranges, properties, negated }: CharacterSet): NextCharacters {
  let characters = none;
  for (const [first, last] of ranges) {
    if (first < OTHERS) characters |= spread(first, Math.min(last, OTHERS - 1));
    if (last >= OTHERS) characters |= others;
    if (first <= LOW_HALF && last >= LOW_HALF) characters |= halves;
  }
  for (const property of properties) characters |= getPropertyCharacters(property);
  return negated ? anyCharacter & (~characters | others) : characters;
}

function spread(first: number, last: number): NextCharacters {
  return (1n << BigInt(last + 1)) - (1n << BigInt(first));
}

const knownProperties = new Map<string, NextCharacters>();

/** Of a property: its ASCII characters, with all others. */
function getPropertyCharacters({ name }: PropertyName): NextCharacters {
  let characters = knownProperties.get(name);
  if (characters === undefined) {
    characters = findPropertyCharacters(name);
    knownProperties.set(name, characters);
  }
  return characters;
}

function findPropertyCharacters(name: string): NextCharacters {
  const test = getPropertyTest(name);
  if (!test) return anyCharacter;
  let characters = others;
  if (test.test(String.fromCharCode(LOW_HALF))) characters |= halves;
  for (let code = 0; code < OTHERS; code++) {
    if (test.test(String.fromCharCode(code))) characters |= spread(code, code);
  }
  return characters;
}

const capitals = spread(65, 90);
const smallLetters = spread(97, 122);
/** The long s and the sign for Kelvin are other cases of these. */
const lettersWithOthers = spread(107, 107) | spread(115, 115);

function addOtherCase(characters: NextCharacters): NextCharacters {
  const both = characters | ((characters & capitals) << 32n) | ((characters & smallLetters) >> 32n);
  return (both & lettersWithOthers) === 0n ? both : both | others;
}

/** Of ASCII; other characters may be part of a word too. */
export const nonWordCharacters =
  anyCharacter & ~(capitals | smallLetters | spread(48, 57) | spread(95, 95) | others);
