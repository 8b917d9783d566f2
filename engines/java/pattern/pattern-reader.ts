import { Flag } from "./flags.ts";
import { PatternError } from "./pattern-error.ts";

const BLANKS = new Set([0x09, 0x0a, 0x0b, 0x0c, 0x0d, 0x20]);
const LINE_ENDS = new Set([0x0a, 0x0d, 0x85, 0x2028, 0x2029]);

/**
 * The code points of a pattern and the place that is read next. With the flag COMMENTS every reading
 * operation passes over blanks and comments, also inside escapes, names and counts.
 */
export class PatternReader {
  flags: number;
  /**
   * Whether a set was read that Java does not hold to be one of plain code units only. Its search then
   * does not begin a match between the halves of a surrogate pair.
   */
  hasWideSet = false;
  /** Whether an `&&` has nothing to intersect with, on which Java fails only later. */
  lacksOperand = false;
  private readonly codePoints: readonly number[];
  /** Counts code points. */
  private position = 0;

  constructor(pattern: string, flags: number) {
    this.flags = flags;
    const codePoints = Array.from(pattern, (char) => char.codePointAt(0)!);
    this.codePoints = flags & Flag.LITERAL ? codePoints : escapeQuotedParts(codePoints);
  }

  has(flag: number): boolean {
    return (this.flags & flag) !== 0;
  }

  get atEnd(): boolean {
    return this.position >= this.codePoints.length;
  }

  /** An escape that begins with the last code point reads past the end. */
  get pastEnd(): boolean {
    return this.position > this.codePoints.length;
  }

  /** The next code point that counts, or 0 at the end. */
  peek(): number {
    if (this.has(Flag.COMMENTS)) this.skipBlanks();
    return this.at(0);
  }

  /** Steps over the current code point and peeks. */
  next(): number {
    this.position++;
    return this.peek();
  }

  /** Reads the next code point that counts. */
  take(): number {
    const codePoint = this.peek();
    this.position++;
    return codePoint;
  }

  /** The code point at a distance from the place, blanks and comments included. */
  at(distance: number): number {
    return this.codePoints[this.position + distance] ?? 0;
  }

  /** Moves without looking at what is passed over. */
  move(distance: number): void {
    this.position += distance;
  }

  /** Whether a code point that is, or is half of, a surrogate pair stands as such in the rest of the pattern. */
  hasPairAhead(): boolean {
    return this.codePoints.some(
      (codePoint, index) =>
        index >= this.position && (codePoint > 0xffff || (codePoint & 0xf800) === 0xd800),
    );
  }

  /** The place, for `reset`. */
  mark(): number {
    return this.position;
  }

  reset(mark: number): void {
    this.position = mark;
  }

  textSince(mark: number): string {
    return String.fromCodePoint(...this.codePoints.slice(mark, this.position));
  }

  /** An error at the code point that was read last. */
  error(description: string): PatternError {
    return new PatternError(description, this.position - 1);
  }

  /** An error at the code point that is read next. */
  errorAhead(description: string): PatternError {
    return new PatternError(description, this.position);
  }

  private skipBlanks(): void {
    for (;;) {
      while (BLANKS.has(this.at(0)) && !this.atEnd) this.position++;
      if (this.at(0) !== 0x23 || this.atEnd) return;
      while (!this.atEnd && !this.isLineEnd(this.at(0))) this.position++;
    }
  }

  private isLineEnd(codePoint: number): boolean {
    return this.has(Flag.UNIX_LINES) ? codePoint === 0x0a : LINE_ENDS.has(codePoint);
  }
}

const BACKSLASH = 0x5c;
const UPPER_Q = 0x51;
const UPPER_E = 0x45;

/** Turns `\Q…\E` into single escapes, which is also what Java's error positions count. */
function escapeQuotedParts(codePoints: readonly number[]): readonly number[] {
  const isQuote = (index: number, letter: number) =>
    codePoints[index] === BACKSLASH && codePoints[index + 1] === letter;
  const escaped: number[] = [];
  let index = 0;
  let found = false;
  while (index < codePoints.length) {
    if (!isQuote(index, UPPER_Q)) {
      escaped.push(codePoints[index]!);
      if (codePoints[index] === BACKSLASH && index + 1 < codePoints.length) {
        escaped.push(codePoints[++index]!);
      }
      index++;
      continue;
    }
    found = true;
    const start = index + 2;
    for (index = start; index < codePoints.length && !isQuote(index, UPPER_E); index++) {
      const codePoint = codePoints[index]!;
      if (index === start && codePoint >= 0x30 && codePoint <= 0x39) {
        // A bare digit would lengthen a back reference in front of the quoted part.
        escaped.push(BACKSLASH, 0x78, 0x33, codePoint);
        continue;
      }
      if (codePoint < 0x80 && !isAsciiLetterOrDigit(codePoint)) escaped.push(BACKSLASH);
      escaped.push(codePoint);
    }
    index += 2;
  }
  return found ? escaped : codePoints;
}

function isAsciiLetterOrDigit(codePoint: number): boolean {
  return /^[0-9A-Za-z]$/.test(String.fromCharCode(codePoint));
}
