import { getRangeEndpointCodePoint, type Token } from "@sievelab/regex-parser";

/**
 * What is known of the characters that a token matches: ASCII ones alone, each a bit at the place of
 * its code. Those of `must` are matched for certain; a character that is not in `may` never is.
 */
export interface CharacterSet {
  may: bigint;
  must: bigint;
}

export const LINE_FEED = 1n << 10n;

/** Everything that can be seen in every flavour. */
export const VISIBLE = pick((character) => character > " " && character <= "~");

const ALL = (1n << 128n) - 1n;
const DIGITS = pick((character) => /[0-9]/.test(character));
const LETTERS = pick((character) => /[a-z]/i.test(character));
const WORD = pick((character) => /\w/.test(character));
const BLANKS = pick((character) => /\s/.test(character));
const LINE_BREAKS = pick((character) => /[\n\v\f\r]/.test(character));
const VERTICAL_TAB = 1n << 11n;
/** What characters beyond ASCII match when capitals do not matter: "ſ" and the sign for kelvin. */
const FOLDED = pick((character) => /[ks]/i.test(character));

type TokenOf<Type extends Token["type"]> = Extract<Token, { type: Type }>;

/** Describes a token that stands for one character; null for any other. */
export function describeCharacters(token: Token): CharacterSet | null {
  switch (token.type) {
    case "text":
      return token.kind === "quoted-literals"
        ? null
        : describeRange(token.charCode, token.charCode);
    case "text-escape":
      return describeRange(token.charCode, token.charCode);
    case "character-range":
      return describeRange(
        getRangeEndpointCodePoint(token.leftToken, "end"),
        getRangeEndpointCodePoint(token.rightToken, "start"),
      );
    case "char-class":
      return describeClass(token);
    case "posix-class":
      return negateIf(token.negated, posixClasses[token.posixClass] ?? anything);
    case "unicode-property":
      return negateIf(
        token.negated,
        isVisibleCategory(token) ? { may: VISIBLE, must: 0n } : anything,
      );
    case "meta":
      return token.kind === "short-hand" && token.shorthandClass
        ? negateIf(token.negated, shorthands[token.shorthandClass] ?? anything)
        : null;
    default:
      return null;
  }
}

const anything: CharacterSet = { may: ALL, must: 0n };
const visibleOnes: CharacterSet = { may: VISIBLE, must: 0n };
const exactly = (characters: bigint): CharacterSet => ({ may: characters, must: characters });
/** Some flavours count the vertical tab among the blanks. */
const blanks: CharacterSet = { may: BLANKS, must: BLANKS & ~VERTICAL_TAB };

const shorthands: Partial<Record<NonNullable<TokenOf<"meta">["shorthandClass"]>, CharacterSet>> = {
  any: exactly(ALL),
  dot: { may: ALL & ~LINE_FEED, must: ALL & ~LINE_BREAKS },
  "non-newline": { may: ALL & ~LINE_FEED, must: ALL & ~LINE_BREAKS },
  digit: exactly(DIGITS),
  word: exactly(WORD),
  lowercase: { may: LETTERS, must: 0n },
  uppercase: { may: LETTERS, must: 0n },
  space: blanks,
  "vertical-space": { may: LINE_BREAKS, must: LINE_FEED },
  "line-break": { may: LINE_BREAKS, must: LINE_FEED },
  "horizontal-space": { may: BLANKS & ~LINE_BREAKS, must: 0n },
};

const posixClasses: Record<string, CharacterSet> = {
  alnum: visibleOnes,
  alpha: visibleOnes,
  blank: { may: BLANKS & ~LINE_BREAKS, must: 0n },
  digit: visibleOnes,
  graph: visibleOnes,
  lower: visibleOnes,
  punct: visibleOnes,
  space: blanks,
  upper: visibleOnes,
  word: visibleOnes,
  xdigit: visibleOnes,
};

function pick(isMember: (character: string) => boolean): bigint {
  let characters = 0n;
  for (let code = 0; code < 128; code++) {
    if (isMember(String.fromCharCode(code))) characters |= 1n << BigInt(code);
  }
  return characters;
}

function negateIf(isNegated: boolean | undefined, { may, must }: CharacterSet): CharacterSet {
  return isNegated ? { may: ALL & ~must, must: ALL & ~may } : { may, must };
}

/** Letters, marks, numbers, punctuation and symbols. */
function isVisibleCategory({ kind, name }: TokenOf<"unicode-property">): boolean {
  return kind === "category" && /^[LMNPS]/.test(name);
}

function describeRange(first: number | undefined, last: number | undefined): CharacterSet {
  if (first === undefined || last === undefined) return anything;
  const must = pick(
    (character) => first <= character.charCodeAt(0) && character.charCodeAt(0) <= last,
  );
  // Capitals may not matter.
  const letters = must & LETTERS;
  const upperCase = pick((character) => /[A-Z]/.test(character));
  const otherCase = ((letters & upperCase) << 32n) | ((letters & ~upperCase) >> 32n);
  return { may: must | otherCase | (last > 127 ? FOLDED : 0n), must };
}

function describeClass({
  kind,
  children = [],
  negated,
  classModifiers,
}: TokenOf<"char-class">): CharacterSet {
  // The opener has told of all.
  if (kind === "right-bracket") return exactly(0n);
  if (classModifiers?.size) return anything;
  const union = { may: 0n, must: 0n };
  for (const child of children) {
    const member = describeCharacters(child) ?? anything;
    union.may |= member.may;
    union.must |= member.must;
  }
  return negateIf(negated, union);
}
