/*
 * Describes what a token matches as a set of bits over a short list of sample letters, so that
 * sets can be joined, cut and compared by plain operations on bigints. The constructor fixes the
 * list, and bit n stands for letters[n] from then on, so sets of different instances must not be
 * mixed. Both listOf and of lead through classes, ranges and properties down to #matching, which
 * tests letter by letter. What can't be worked out clears isExact and gives an empty set.
 */
import {
  type CharacterSet,
  getLiteralCodePoint,
  getMemberSet,
} from "@sievelab/regex-converter/character-sets";
import type { Token, TokenOf } from "@sievelab/regex-parser";

/** A set of sample characters, one bit each. */
export type Characters = bigint;

const ASCII = Array.from({ length: 128 }, (_, code) => code);

/** Stand for all others that the pattern does not name: spaces, letters of both cases, signs. */
const OTHERS = [0x85, 0xa0, 0xc9, 0xe9, 0x2028, 0x4e2d, 0x1f600];

/** Sets that the converter leaves open, because flavours differ in characters that are rarely met. */
const SHORTHANDS: Record<string, RegExp> = {
  dot: /./,
  "non-newline": /./,
  "code-unit": /./s,
  word: /\w/,
  "line-break": /[\n-\r\x85\u2028]/,
  "horizontal-space": /[\t \xa0]/,
  lowercase: /\p{Ll}/u,
  uppercase: /\p{Lu}/u,
};

/** Compares what tokens match by some characters instead of all of Unicode. */
export class CharacterSamples {
  readonly letters: readonly string[];
  readonly all: Characters;
  /** Stands before the text and behind it. */
  readonly edge: Characters;
  /** False once a token's characters were only guessed. */
  isExact = true;
  /**
   * Both caches stay valid because the letters don't change after the constructor.
   */
  readonly #properties = new Map<string, Characters>();
  readonly #ranges = new Map<string, Characters>();

  constructor(tokens: readonly Token[]) {
    // ASCII is in the list anyway, so only codes from 128 on are added: é, which is 233, brings
    // 232, 233 and 234.
    const named = tokens.flatMap((token) => {
      const codes = [getLiteralCodePoint(token) ?? 0, ...getContent(token).map(getCode)];
      // The neighbours tell a range from its borders.
      return codes.filter((code) => code >= 128).flatMap((code) => [code - 1, code, code + 1]);
    });
    // The neighbour above the last code point doesn't exist, and String.fromCodePoint would throw
    // on it.
    const letters = [...ASCII, ...OTHERS, ...named]
      .filter((code) => code <= 0x10ffff)
      .map((code) => String.fromCodePoint(code));
    // Without duplicates each letter has exactly one bit.
    this.letters = [...new Set(letters)];
    // Three letters would give 7n, binary 111, and the edge 8n, a bit that belongs to no letter.
    this.all = (1n << BigInt(this.letters.length)) - 1n;
    this.edge = this.all + 1n;
  }

  /** Gives what a token takes, character by character. */
  listOf(token: Token): Characters[] {
    const content = getContent(token);
    if (content.length === 0) return [this.of(token)];
    const ignoresCase = token.stateData.flags.current.includes("i");
    return content.map((letter) => this.#ofRange(getCode(letter), getCode(letter), ignoresCase));
  }

  /**
   * Tries the precise descriptions first and the flavor-dependent shorthands later; a token that
   * fits none ends in the guess at the bottom.
   */
  of(token: Token): Characters {
    const ignoresCase = token.stateData.flags.current.includes("i");
    const code = getLiteralCodePoint(token);
    if (code !== undefined) return this.#ofRange(code, code, ignoresCase);
    if (token.type === "character-range") {
      const [first, last] = [token.leftToken, token.rightToken].map(getLiteralCodePoint);
      if (first !== undefined && last !== undefined) return this.#ofRange(first, last, ignoresCase);
    }
    if (token.type === "char-class") return this.#ofClass(token);
    const set = getMemberSet(token);
    if (set) return this.#ofSet(set, ignoresCase);
    const shorthand = token.type === "meta" && SHORTHANDS[token.shorthandClass ?? ""];
    if (shorthand) {
      const characters = this.#matching((letter) => shorthand.test(letter));
      // The complement of a bigint is negative, with endless leading ones; the mask cuts it back
      // to the samples and keeps the edge out.
      return token.negated ? this.all & ~characters : characters;
    }
    if (token.type === "unicode-property") {
      const characters = this.#ofProperty(token.name);
      return token.negated ? this.all & ~characters : characters;
    }
    if (token.type === "meta" && token.kind === "grapheme") return this.all;
    this.isExact = false;
    return 0n;
  }

  /**
   * Gathers members in one operand until an operator comes, then merges it with the result so far,
   * from left to right. For "[a-z&&[^b]]" the result is first a to z, then cut with all but b,
   * which leaves a and c to z. Negation applies to the finished result.
   */
  #ofClass(token: TokenOf<"char-class">): Characters {
    let result: Characters | undefined;
    let operand = 0n;
    let operator = "";
    // Uses the operator that stood before this operand. The first operand has none and becomes the
    // result; operators not named here keep what is in just one of the two.
    const close = () => {
      if (result === undefined) result = operand;
      else if (operator === "intersection") result &= operand;
      else if (operator === "subtraction") result &= ~operand;
      else result ^= operand;
      operand = 0n;
    };
    for (const member of token.children ?? []) {
      if (member.ignoreToken || member.type === "comment" || member.kind === "right-bracket") {
        continue;
      }
      if (member.type === "char-class-modifier") {
        close();
        operator = member.kind;
      } else if (!("partOfRange" in member && member.partOfRange)) {
        operand |= this.listOf(member).reduce((all, characters) => all | characters);
      }
    }
    // No operator follows the last operand, so it is merged here.
    close();
    return token.negated ? this.all & ~(result ?? 0n) : (result ?? 0n);
  }

  #ofRange(first: number, last: number, ignoresCase: boolean): Characters {
    const key = `${first} ${last} ${ignoresCase}`;
    let characters = this.#ranges.get(key);
    if (characters === undefined) {
      const set = { ranges: [[first, last]], properties: [], negated: false } as const;
      characters = this.#ofSet(set, ignoresCase);
      this.#ranges.set(key, characters);
    }
    return characters;
  }

  #ofSet({ ranges, properties, negated }: CharacterSet, ignoresCase: boolean): Characters {
    const isInside = (letter: string) => {
      const code = getCode(letter);
      return ranges.some(([first, last]) => first <= code && code <= last);
    };
    // Starts from the letters in the ranges and adds each property, so that the negation below
    // covers both.
    const characters = properties.reduce(
      (all, { name }) => all | this.#ofProperty(name),
      this.#matching((letter) =>
        ignoresCase
          ? isInside(letter.toLowerCase()) || isInside(letter.toUpperCase())
          : isInside(letter),
      ),
    );
    return negated ? this.all & ~characters : characters;
  }

  #ofProperty(name: string): Characters {
    let characters = this.#properties.get(name);
    if (characters === undefined) {
      const test = createPropertyTest(name);
      // The empty set is cached as well, and isExact stays false from the first miss.
      if (!test) this.isExact = false;
      characters = test ? this.#matching((letter) => test.test(letter)) : 0n;
      this.#properties.set(name, characters);
    }
    return characters;
  }

  #matching(test: (letter: string) => boolean): Characters {
    return this.letters.reduce(
      (all, letter, bit) => (test(letter) ? all | (1n << BigInt(bit)) : all),
      0n,
    );
  }
}

/**
 * Tries the name as it is, as for "Lu", then as a script, as for "Greek". Only with the flag "u"
 * does an unknown name throw.
 */
function createPropertyTest(name: string): RegExp | undefined {
  for (const property of [name, `Script=${name}`]) {
    try {
      return new RegExp(`\\p{${property}}`, "u");
    } catch {
      // JavaScript knows no such property.
    }
  }
  return undefined;
}

function getContent(token: Token): string[] {
  // Spreading splits by code points, so a character beyond 0xffff stays whole.
  return "content" in token && token.content ? [...token.content] : [];
}

function getCode(letter: string): number {
  return letter.codePointAt(0) ?? 0;
}
