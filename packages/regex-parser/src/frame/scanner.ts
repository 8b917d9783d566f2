import type { IdentifierParsingMode } from "./flags.ts";
import type { RegexFlavor } from "./flavors.ts";
import type { Span } from "./tokens.ts";

/** A character's text and the index of its last code unit. */
interface CharacterAt {
  /** Empty outside the text. */
  ch: string;
  idx: number;
}

export interface EatUntilOptions {
  /** Hides the character after it; a backslash when absent, nothing when null. */
  escape?: string | null;
  /** An escaped terminator ends the read too. */
  allowEscapedTerminator?: boolean;
  /** Whether the result holds the terminator; it does when absent. */
  includeTerminator?: boolean;
  /** The read ends before an unescaped character that this rejects. */
  pred?: (character: string) => boolean;
}

type CharacterTest = (character: string) => boolean;

const unicodeWordPattern = /[_\p{L}\p{Nd}]+/uy;
const javascriptNamePattern = /[$\p{ID_Continue}\u200c\u200d]+/uy;
const bmpIdentifierCharacterPattern = /^[\p{L}\p{Mn}\p{Nd}\p{Pc}\u200c\u200d]$/u;
const whitespaceCharacterPattern = /^\p{White_Space}$/u;

/** The blanks that engines ignore in extended mode, where these are others than those of ASCII. */
const extendedWhitespace: Partial<Record<RegexFlavor, RegExp>> = {
  dotnet: /^[\t\n\f\r ]$/,
  pcre2: /^[\t-\r \x85\u200e\u200f\u2028\u2029]$/,
  rust: whitespaceCharacterPattern,
};
const asciiWhitespace = /^[\t-\r ]$/;

export function isUpperAscii(character: string): boolean {
  return character.length === 1 && character >= "A" && character <= "Z";
}

export function isLowerAscii(character: string): boolean {
  return character.length === 1 && character >= "a" && character <= "z";
}

export function isAsciiDigit(character: string): boolean {
  return character.length === 1 && character >= "0" && character <= "9";
}

export function isOctalDigit(character: string): boolean {
  return character.length === 1 && character >= "0" && character <= "7";
}

function isHexDigit(character: string): boolean {
  return (
    isAsciiDigit(character) ||
    (character.length === 1 &&
      ((character >= "A" && character <= "F") || (character >= "a" && character <= "f")))
  );
}

/** Whether a code unit is half of a surrogate pair. */
export function isSurrogate(codeUnit: number | undefined): boolean {
  return codeUnit !== undefined && codeUnit >= 0xd800 && codeUnit <= 0xdfff;
}

export function isUnicodeWhitespace(character: string): boolean {
  return whitespaceCharacterPattern.test(character);
}

/** Whether extended mode ignores the character. */
export function isExtendedWhitespace(character: string, flavor: RegexFlavor): boolean {
  return (extendedWhitespace[flavor] ?? asciiWhitespace).test(character);
}

export function isIntegerString(text: string, allowSign = true): boolean {
  return (allowSign ? /^[+-]?[0-9]+$/ : /^[0-9]+$/).test(text);
}

export function startsWithDigit(text: string): boolean {
  return isAsciiDigit(text.charAt(0));
}

function isAsciiLetter(character: string): boolean {
  return isUpperAscii(character) || isLowerAscii(character);
}

function isHighSurrogate(codeUnit: number): boolean {
  return codeUnit >= 0xd800 && codeUnit <= 0xdbff;
}

function isLowSurrogate(codeUnit: number): boolean {
  return codeUnit >= 0xdc00 && codeUnit <= 0xdfff;
}

/**
 * Reads the character at an index, a surrogate pair as one.
 *
 * An index in the middle of a pair gives the code unit after the pair, so a reader that stands there passes over the
 * second half.
 */
export function readCodePointAt(text: string, index: number): CharacterAt {
  const unit = text.charCodeAt(index);
  if (isHighSurrogate(unit) && isLowSurrogate(text.charCodeAt(index + 1))) {
    return { ch: text.slice(index, index + 2), idx: index + 1 };
  }
  if (isLowSurrogate(unit) && isHighSurrogate(text.charCodeAt(index - 1))) {
    return { ch: text.charAt(index + 1), idx: index + 1 };
  }
  return { ch: text.charAt(index), idx: index };
}

/** The cursor over a parsed text; every position and length is in code units. */
export class RegexScanner {
  readonly string: string;
  readonly stringLength: number;
  position = 0;
  /** A character is a code point, not a code unit. */
  unicodeEnabled: boolean;
  identifierParsingMode: IdentifierParsingMode;

  constructor(
    text = "",
    unicodeEnabled = false,
    identifierParsingMode: IdentifierParsingMode = "ascii",
  ) {
    this.string = text;
    this.stringLength = text.length;
    this.unicodeEnabled = unicodeEnabled;
    this.identifierParsingMode = identifierParsingMode;
  }

  getCharAt(index: number): CharacterAt {
    return this.unicodeEnabled
      ? readCodePointAt(this.string, index)
      : { ch: this.string.charAt(index), idx: index };
  }

  /** Reads from `min` to `max` characters that pass; none and no move when there are fewer. */
  eatWhile(pred: CharacterTest, min = 0, max = Number.POSITIVE_INFINITY): string | undefined {
    const start = this.position;
    let index = start;
    let count = 0;
    while (index < this.stringLength && count < max) {
      const { ch, idx } = this.getCharAt(index);
      if (!pred(ch)) break;
      count++;
      index = idx + 1;
    }
    if (count < min) return undefined;
    this.position = index;
    return this.string.slice(start, index);
  }

  updateUnicodeParsingMode(
    unicodeEnabled: boolean,
    identifierParsingMode: IdentifierParsingMode,
  ): void {
    this.unicodeEnabled = unicodeEnabled;
    this.identifierParsingMode = identifierParsingMode;
  }

  /** The texts of stretches that have been read. */
  textOf(spans: readonly Span[]): string[] {
    return spans.map(({ start, end }) => this.string.slice(start, end));
  }

  mark(): number {
    return this.position;
  }

  reset(position: number): void {
    this.position = position;
  }

  eof(): boolean {
    return this.position >= this.stringLength;
  }

  sof(): boolean {
    return this.position === 0;
  }

  /** The character at the position, empty at the end. */
  peek(): string {
    return this.getCharAt(this.position).ch;
  }

  next(): string | undefined {
    if (this.eof()) return undefined;
    const { ch, idx } = this.getCharAt(this.position);
    this.position = idx + 1;
    return ch;
  }

  eatChar(character: string): string | undefined {
    return this.#eatIf((ch) => ch === character);
  }

  backUp(n: number): void {
    this.position -= n;
  }

  /** Tries a sticky pattern at the position. */
  match(pattern: RegExp, consume = true): RegExpExecArray | undefined {
    if (!pattern.sticky) throw new Error("Non-sticky regex pattern found");
    pattern.lastIndex = this.position;
    const found = pattern.exec(this.string) ?? undefined;
    if (found && consume) this.position = pattern.lastIndex;
    return found;
  }

  matchString(text: string, consume = true): boolean {
    if (text === "" || !this.string.startsWith(text, this.position)) return false;
    if (consume) this.position += text.length;
    return true;
  }

  /**
   * Reads up to an unescaped terminator, or to the end of the text.
   *
   * A last escape character that hides nothing stays unread, for the tokenizer of trailing backslashes.
   */
  eatUntil(terminator: string, options: EatUntilOptions = {}): string {
    if (terminator === "") throw new Error("terminator must be non-empty");
    const { allowEscapedTerminator = false, includeTerminator = true, pred } = options;
    const escapeCharacter = options.escape === undefined ? "\\" : options.escape;
    const start = this.position;
    const endAt = (end: number) => {
      this.position = end;
      return this.string.slice(start, end);
    };
    let index = start;
    let escaped = false;
    while (index < this.stringLength) {
      const { ch, idx } = this.getCharAt(index);
      if (this.string.startsWith(terminator, index) && (!escaped || allowEscapedTerminator)) {
        return endAt(includeTerminator ? index + terminator.length : index);
      }
      if (escaped) {
        escaped = false;
      } else if (ch === escapeCharacter) {
        escaped = true;
      } else if (pred && !pred(ch)) {
        return endAt(index);
      }
      index = idx + 1;
    }
    return endAt(escaped ? this.stringLength - 1 : this.stringLength);
  }

  eatOneOf(characters: ReadonlySet<string>): string | undefined {
    return this.#eatIf((ch) => characters.has(ch));
  }

  /** Whether one of the texts stands at the position; the first in the list wins, not the longest. */
  matchOneOf(texts: readonly string[], consume = true): boolean {
    return texts.some((text) => this.matchString(text, consume));
  }

  /** Reads ASCII digits; none when there are none. */
  eatNumbers(
    min = 0,
    max = Number.POSITIVE_INFINITY,
    rejectLeadingZero = false,
  ): string | undefined {
    const start = this.position;
    const digits = this.eatWhile(isAsciiDigit, min, max);
    if (digits && rejectLeadingZero && digits.length > 1 && digits.startsWith("0")) {
      this.position = start;
      return undefined;
    }
    return digits || undefined;
  }

  eatAlpha(min = 0, max = Number.POSITIVE_INFINITY): string | undefined {
    return this.eatWhile(isAsciiLetter, min, max);
  }

  eatAscii(min = 0, max = Number.POSITIVE_INFINITY): string | undefined {
    return this.eatWhile((ch) => ch <= "\u007f", min, max);
  }

  eatAsciiWord(min = 1, max = Number.POSITIVE_INFINITY): string | undefined {
    return this.eatWhile((ch) => ch === "_" || isAsciiDigit(ch) || isAsciiLetter(ch), min, max);
  }

  eatFullUnicodeWord(consume = true): string | undefined {
    return this.match(unicodeWordPattern, consume)?.[0];
  }

  eatBmpUnicodeWord(min = 1, max = Number.POSITIVE_INFINITY): string | undefined {
    const isNameCharacter = (ch: string) =>
      ch.length === 1 && bmpIdentifierCharacterPattern.test(ch);
    return this.eatWhile(isNameCharacter, min, max);
  }

  /** Reads a group or reference name as the identifier mode allows; none when there is none. */
  eatIdentifierWord(): string | undefined {
    switch (this.identifierParsingMode) {
      case "ascii":
        return this.eatAsciiWord();
      case "unicode":
        return this.eatFullUnicodeWord();
      case "bmp-unicode":
        return this.eatBmpUnicodeWord();
      case "javascript":
        return this.match(javascriptNamePattern)?.[0];
    }
  }

  eatHex(min = 0, max = Number.POSITIVE_INFINITY): string | undefined {
    return this.eatWhile(isHexDigit, min, max);
  }

  eatOctal(min = 0, max = Number.POSITIVE_INFINITY): string | undefined {
    return this.eatWhile(isOctalDigit, min, max);
  }

  eatWhileOneOf(
    characters: ReadonlySet<string>,
    min = 0,
    max = Number.POSITIVE_INFINITY,
  ): string | undefined {
    return this.eatWhile((ch) => characters.has(ch), min, max);
  }

  eatUpperWord(min = 0, max = Number.POSITIVE_INFINITY): string | undefined {
    return this.eatWhile((ch) => ch === "_" || isAsciiDigit(ch) || isUpperAscii(ch), min, max);
  }

  eatLowerWord(min = 0, max = Number.POSITIVE_INFINITY): string | undefined {
    return this.eatWhile((ch) => ch === "_" || isAsciiDigit(ch) || isLowerAscii(ch), min, max);
  }

  eatHorizontalWhitespace(min = 0, max = Number.POSITIVE_INFINITY): string | undefined {
    return this.eatWhile((ch) => ch === " " || ch === "\t", min, max);
  }

  eatZeros(): string {
    return this.eatWhile((ch) => ch === "0") ?? "";
  }

  #eatIf(pred: CharacterTest): string | undefined {
    if (this.eof()) return undefined;
    const { ch, idx } = this.getCharAt(this.position);
    if (!pred(ch)) return undefined;
    this.position = idx + 1;
    return ch;
  }
}
