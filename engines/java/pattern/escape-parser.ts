/*
 * Turns the part of an escape behind its backslash into either a set of characters or a single
 * code point. `classEscapeSet` looks only at the letter and leaves the reader where it is, so its
 * caller has to move on. `readCharEscape` expects the reader behind the letter and consumes the
 * digits, braces or name that follow. Both give undefined for a letter that is not theirs, which
 * lets a caller try one after the other, while a malformed escape throws.
 */
import { type CharSet, complement } from "../unicode/char-set.ts";
import { codePointOfName } from "../unicode/character-names.ts";
import { knownPropertySet } from "../unicode/properties.ts";
import { Flag } from "./flags.ts";
import type { PatternReader } from "./pattern-reader.ts";

const CONTROL_ESCAPES: ReadonlyMap<string, number> = new Map([
  ["a", 0x07],
  ["e", 0x1b],
  ["f", 0x0c],
  ["n", 0x0a],
  ["r", 0x0d],
  ["t", 0x09],
]);

/**
 * Bounds in ascending order, by turns the first code point of a range and the one behind its last:
 * 0x09, 0x0a is the tab alone.
 */
const HORIZONTAL_SPACE: CharSet = [
  0x09, 0x0a, 0x20, 0x21, 0xa0, 0xa1, 0x1680, 0x1681, 0x180e, 0x180f, 0x2000, 0x200b, 0x202f,
  0x2030, 0x205f, 0x2060, 0x3000, 0x3001,
];
const VERTICAL_SPACE: CharSet = [0x0a, 0x0e, 0x85, 0x86, 0x2028, 0x202a];
const ASCII_WORD: CharSet = [0x30, 0x3a, 0x41, 0x5b, 0x5f, 0x60, 0x61, 0x7b];

/** The set of `\d`, `\h`, `\s`, `\v`, `\w` and of their opposites in upper case, if the letter names one. */
export function classEscapeSet(letter: string, reader: PatternReader): CharSet | undefined {
  const unicode = reader.has(Flag.UNICODE_CHARACTER_CLASS);
  const lower = letter.toLowerCase();
  const set = positiveClassSet(lower, unicode);
  if (!set) return undefined;
  // `\h` and `\v` are the same sets with and without the Unicode flag, so only their complements
  // count as wide.
  if (letter !== lower || (unicode && lower !== "h" && lower !== "v")) reader.hasWideSet = true;
  return letter === lower ? set : complement(set);
}

function positiveClassSet(letter: string, unicode: boolean): CharSet | undefined {
  switch (letter) {
    case "d":
      return knownPropertySet(unicode ? "IsDigit" : "Digit");
    case "h":
      return HORIZONTAL_SPACE;
    case "s":
      return knownPropertySet(unicode ? "IsWhite_Space" : "Space");
    case "v":
      return VERTICAL_SPACE;
    case "w":
      return unicode ? knownPropertySet("IsWord") : ASCII_WORD;
    default:
      return undefined;
  }
}

/**
 * Reads the rest of an escape that stands for one code point, after its letter. An escape that means
 * something else, or nothing, gives undefined.
 */
export function readCharEscape(letter: string, reader: PatternReader): number | undefined {
  switch (letter) {
    case "0":
      return readOctal(reader);
    case "c":
      if (reader.atEnd) throw reader.error("Illegal control escape sequence");
      // Flips one bit without folding case: `\cA` gives 0x41 ^ 0x40 = 1, but `\ca` gives 0x21.
      return reader.take() ^ 0x40;
    case "x":
      return readHexadecimal(reader);
    case "u":
      return readUnicodeUnits(reader);
    case "N":
      return readNamedChar(reader);
    default:
      // Letters and digits without a meaning here give undefined; any other character stands for
      // itself, as in `\.`.
      return (
        CONTROL_ESCAPES.get(letter) ??
        (/^[A-Za-z1-9]$/.test(letter) ? undefined : letter.codePointAt(0))
      );
  }
}

function digitValue(codePoint: number, base: number): number {
  // `fromCharCode` keeps only 16 bits, so without the bound 0x10030 would pass for the digit 0.
  const value =
    codePoint < 0x80 ? Number.parseInt(String.fromCharCode(codePoint), base) : Number.NaN;
  return Number.isNaN(value) ? -1 : value;
}

/** `\0n`, `\0nn` and `\0mnn`, where m is at most 3. */
function readOctal(reader: PatternReader): number {
  const first = digitValue(reader.take(), 8);
  if (first < 0) throw reader.error("Illegal octal escape sequence");
  const second = digitValue(reader.peek(), 8);
  if (second < 0) return first;
  reader.take();
  const third = digitValue(reader.peek(), 8);
  // The third digit is only peeked at, so it stays unread when it does not belong: `\0377` is 3 *
  // 64 + 7 * 8 + 7 = 255, but `\0477` is 4 * 8 + 7 = 39 followed by a literal 7.
  if (third < 0 || first > 3) return first * 8 + second;
  reader.take();
  return first * 64 + second * 8 + third;
}

function readHexadecimal(reader: PatternReader): number {
  const first = reader.take();
  if (digitValue(first, 16) >= 0) {
    const second = reader.take();
    if (digitValue(second, 16) >= 0) return digitValue(first, 16) * 16 + digitValue(second, 16);
  } else if (first === 0x7b && digitValue(reader.peek(), 16) >= 0) {
    let codePoint = 0;
    for (let next = reader.take(); ; next = reader.take()) {
      const digit = digitValue(next, 16);
      if (digit < 0) {
        if (next !== 0x7d) throw reader.error("Unclosed hexadecimal escape sequence");
        return codePoint;
      }
      codePoint = codePoint * 16 + digit;
      // Checked at each digit, so a long run of digits fails early; leading zeros do no harm.
      if (codePoint > 0x10ffff) throw reader.error("Hexadecimal codepoint is too big");
    }
  }
  throw reader.error("Illegal hexadecimal escape sequence");
}

function readUnicodeUnit(reader: PatternReader): number {
  let unit = 0;
  for (let count = 0; count < 4; count++) {
    const digit = digitValue(reader.take(), 16);
    if (digit < 0) throw reader.error("Illegal Unicode escape sequence");
    unit = unit * 16 + digit;
  }
  return unit;
}

/** `\uXXXX`; two of them that form a surrogate pair are one code point. */
function readUnicodeUnits(reader: PatternReader): number {
  const high = readUnicodeUnit(reader);
  if (high < 0xd800 || high > 0xdbff) return high;
  const behindHigh = reader.mark();
  if (reader.take() === 0x5c && reader.take() === 0x75) {
    const low = readUnicodeUnit(reader);
    if (low >= 0xdc00 && low <= 0xdfff) return 0x10000 + ((high - 0xd800) << 10) + (low - 0xdc00);
  }
  // What follows is no low half, so it is left to be read again as an element of its own.
  reader.reset(behindHigh);
  return high;
}

function readNamedChar(reader: PatternReader): number {
  if (reader.peek() !== 0x7b) throw reader.errorAhead("Illegal character name escape sequence");
  reader.move(1);
  const start = reader.mark();
  while (reader.take() !== 0x7d) {
    // Tested only after a character other than the brace, so a name whose closing brace ends the
    // pattern is still accepted.
    if (reader.atEnd) throw reader.error("Unclosed character name escape sequence");
  }
  const name = reader.textSince(start).slice(0, -1);
  const codePoint = codePointOfName(name);
  if (codePoint === undefined) throw reader.error(`Unknown character name [${name}]`);
  return codePoint;
}
