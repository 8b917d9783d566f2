import { getRangeEndpointCodePoint, type Token } from "@sievelab/regex-parser";

/** What is known of the characters that a token can match. */
export interface CharacterSet {
  /** Null when it is not certain. */
  hasLineFeed: boolean | null;
  /** None of them can be seen. */
  isBlank: boolean;
}

const LINE_FEED = 10;

type TokenOf<Type extends Token["type"]> = Extract<Token, { type: Type }>;

/** Describes a token that stands for one character; null for any other. */
export function describeCharacters(token: Token): CharacterSet | null {
  switch (token.type) {
    case "text":
      return token.kind === "quoted-literals" ? null : describeCharacter(token.charCode);
    case "text-escape":
      return describeCharacter(token.charCode);
    case "character-range":
      return describeRange(token);
    case "char-class":
      return describeClass(token);
    case "posix-class":
      return describeNamedSet(posixClasses[token.posixClass], token.negated);
    case "unicode-property":
      return describeNamedSet(isVisibleCategory(token) ? visible : undefined, token.negated);
    case "meta":
      return token.kind === "short-hand" && token.shorthandClass
        ? describeNamedSet(shorthands[token.shorthandClass], token.negated)
        : null;
    default:
      return null;
  }
}

const uncertain: CharacterSet = { hasLineFeed: null, isBlank: false };
const everything: CharacterSet = { hasLineFeed: true, isBlank: false };
const visible: CharacterSet = { hasLineFeed: false, isBlank: false };
const blanks: CharacterSet = { hasLineFeed: true, isBlank: true };
const blanksOfLine: CharacterSet = { hasLineFeed: false, isBlank: true };

const shorthands: Partial<Record<NonNullable<TokenOf<"meta">["shorthandClass"]>, CharacterSet>> = {
  any: everything,
  dot: visible,
  "non-newline": visible,
  digit: visible,
  word: visible,
  lowercase: visible,
  uppercase: visible,
  space: blanks,
  "vertical-space": blanks,
  "line-break": blanks,
  "horizontal-space": blanksOfLine,
};

const posixClasses: Record<string, CharacterSet> = {
  alnum: visible,
  alpha: visible,
  blank: blanksOfLine,
  digit: visible,
  graph: visible,
  lower: visible,
  punct: visible,
  space: blanks,
  upper: visible,
  word: visible,
  xdigit: visible,
};

function describeNamedSet(set: CharacterSet | undefined, isNegated = false): CharacterSet {
  if (!set) return uncertain;
  return isNegated ? negate(set) : set;
}

function negate({ hasLineFeed }: CharacterSet): CharacterSet {
  return { hasLineFeed: hasLineFeed === null ? null : !hasLineFeed, isBlank: false };
}

/** Letters, marks, numbers, punctuation and symbols. */
function isVisibleCategory({ kind, name }: TokenOf<"unicode-property">): boolean {
  return kind === "category" && /^[LMNPS]/.test(name);
}

function describeCharacter(code: number | undefined): CharacterSet | null {
  if (code === undefined) return null;
  return { hasLineFeed: code === LINE_FEED, isBlank: code === 32 || (code >= 9 && code <= 13) };
}

function describeRange({ leftToken, rightToken }: TokenOf<"character-range">): CharacterSet {
  const first = getRangeEndpointCodePoint(leftToken, "end");
  const last = getRangeEndpointCodePoint(rightToken, "start");
  if (first === undefined || last === undefined) return uncertain;
  return { hasLineFeed: first <= LINE_FEED && LINE_FEED <= last, isBlank: false };
}

function describeClass({
  kind,
  children = [],
  negated,
  classModifiers,
}: TokenOf<"char-class">): CharacterSet {
  // The opener has told of all.
  if (kind === "right-bracket") return visible;
  if (classModifiers?.size) return uncertain;
  const members = children.map((member) => describeCharacters(member) ?? uncertain);
  const union = {
    hasLineFeed:
      members.some(({ hasLineFeed }) => hasLineFeed) ||
      (members.some(({ hasLineFeed }) => hasLineFeed === null) ? null : false),
    isBlank: members.every(({ isBlank }) => isBlank),
  };
  return negated ? negate(union) : union;
}
