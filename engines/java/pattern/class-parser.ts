import { type CharSet, complement, intersection, union, unionAll } from "../unicode/char-set.ts";
import { classEscapeSet, readCharEscape } from "./escape-parser.ts";
import { isPairOrHalf, literalSet, rangeSet } from "./literal-sets.ts";
import type { PatternReader } from "./pattern-reader.ts";
import { readProperty } from "./property-parser.ts";

const OPEN = 0x5b;
const CLOSE = 0x5d;
const CARET = 0x5e;
const AMPERSAND = 0x26;
const HYPHEN = 0x2d;
const BACKSLASH = 0x5c;

/** Reads a class; the reader stands on its opening bracket. */
export function readClass(reader: PatternReader): CharSet {
  reader.next();
  const set = readClassBody(reader);
  reader.next();
  return set;
}

/**
 * Reads up to the closing bracket, which stays. An operand of `&&` that does not begin with a bracket
 * is itself such a body: it takes in everything that follows, further `&&` included.
 */
function readClassBody(reader: PatternReader): CharSet {
  let negated = false;
  if (reader.peek() === CARET && reader.at(-1) === OPEN) {
    negated = true;
    reader.next();
  }
  let parts: CharSet[] = [];
  // Java gathers single Latin-1 characters in one table. As long as there is nothing else, that table is
  // what an `&&` without a right side intersects with; behind anything else there is then nothing.
  let hasOnlyLatin1Chars = true;
  let latest: CharSet | undefined;
  for (;;) {
    const next = reader.peek();
    if (next === OPEN) {
      latest = readClass(reader);
    } else if (next === AMPERSAND && reader.next() === AMPERSAND) {
      reader.next();
      const left = parts.length > 0 ? unionAll(parts) : undefined;
      const right = readIntersectionOperand(reader);
      if (!left && !right) throw reader.error("Bad class syntax");
      latest = right ?? (hasOnlyLatin1Chars ? left : latest);
      if (!latest) reader.lacksOperand = true;
      else parts = [left ? intersection(left, latest) : latest];
      hasOnlyLatin1Chars = false;
      continue;
    } else if (next === 0 && reader.atEnd) {
      throw reader.error("Unclosed character class");
    } else if (next === CLOSE && parts.length > 0) {
      if (!negated) return unionAll(parts);
      reader.hasWideSet = true;
      return complement(unionAll(parts));
    } else {
      // One step back from behind a single `&`. Java does the same, so with COMMENTS a blank behind
      // the `&` makes it read on from that blank.
      if (next === AMPERSAND) reader.move(-1);
      const range = readRange(reader);
      if (range.isLatin1Char) {
        parts.push(range.set);
        latest = undefined;
        continue;
      }
      latest = range.set;
    }
    parts.push(latest);
    hasOnlyLatin1Chars = false;
  }
}

/** The union of what stands between `&&` and the next `&` or the closing bracket. */
function readIntersectionOperand(reader: PatternReader): CharSet | undefined {
  let operand: CharSet | undefined;
  for (let next = reader.peek(); next !== CLOSE && next !== AMPERSAND; next = reader.peek()) {
    const part = next === OPEN ? readClass(reader) : readClassBody(reader);
    operand = operand ? union(operand, part) : part;
  }
  return operand;
}

interface Range {
  readonly set: CharSet;
  readonly isLatin1Char: boolean;
}

/** One code point, a range, or an escape that stands for a set. */
function readRange(reader: PatternReader): Range {
  if (reader.peek() === BACKSLASH) {
    const letter = String.fromCodePoint(reader.at(1));
    if (letter === "p" || letter === "P") {
      reader.move(1);
      return { set: readProperty(reader), isLatin1Char: false };
    }
    const set = classEscapeSet(letter, reader);
    if (set) {
      reader.move(2);
      return { set, isLatin1Char: false };
    }
  }
  const first = readClassChar(reader);
  if (reader.peek() === HYPHEN && reader.at(1) !== OPEN && reader.at(1) !== CLOSE) {
    reader.next();
    const last = readClassChar(reader);
    if (last < first) throw reader.error("Illegal character range");
    return { set: rangeSet(first, last, reader), isLatin1Char: false };
  }
  const set = literalSet(first, reader);
  const isLatin1Char = set.length > 0 && set.at(-1)! <= 0x100;
  if (!isLatin1Char && (set.length > 2 || isPairOrHalf(first))) reader.hasWideSet = true;
  return { set, isLatin1Char };
}

function readClassChar(reader: PatternReader): number {
  const next = reader.peek();
  if (next !== BACKSLASH) {
    reader.next();
    return next;
  }
  const letter = String.fromCodePoint(reader.at(1));
  reader.move(2);
  const codePoint = readCharEscape(letter, reader);
  if (codePoint !== undefined) return codePoint;
  throw reader.error(
    classEscapeSet(letter, reader)
      ? "Illegal character range"
      : "Illegal/unsupported escape sequence",
  );
}
