import {
  lineTerminatorCodeUnits,
  type Token,
  type TokenOf,
  type UnicodePropertyKind,
} from "@sievelab/regex-parser";
import {
  type CharacterSet,
  type CodePointRange,
  cutRanges,
  emptySet,
  mergeRanges,
  negate,
  rangesSet,
  unite,
} from "./character-set.ts";
import {
  asciiClasses,
  decimalDigits,
  everything,
  getWhitespaceSet,
  getWordSet,
  horizontalSpaces,
  unicodeClasses,
  verticalSpaces,
} from "./flavor-sets.ts";
import { canonicalName } from "./property-names.ts";

const LAST_CODE_POINT = 0x10ffff;

/** The character that a token stands for, if it is just one. */
export function getLiteralCodePoint(token: Token | undefined): number | undefined {
  if (token?.type === "text-escape") {
    // It holds the letter's other forms too, as the locale knows them.
    if (token.kind === "equivalence-class") return undefined;
    const { charCode = -1 } = token;
    return charCode >= 0 && charCode <= LAST_CODE_POINT ? charCode : undefined;
  }
  if (token?.type !== "text") return undefined;
  const isCharacter =
    token.kind === "plain" || token.kind === "escaped-literal" || token.kind === "surrogate-pair";
  return isCharacter ? (token.codePoint ?? token.charCode) : undefined;
}

/** The character that one token stands for, or two that hold a half of it each. */
export function getCharacter([first, second, ...others]: readonly Token[]): number | undefined {
  const high = getLiteralCodePoint(first);
  if (!second || high === undefined) return high;
  const low = getLiteralCodePoint(second) ?? 0;
  const isPair = high >= 0xd800 && high <= 0xdbff && low >= 0xdc00 && low <= 0xdfff;
  const { unicode, context } = second.stateData;
  const isSplit = first?.quantifier || second.quantifier || context.charClassDepth > 0;
  return isPair && !isSplit && !unicode.parsingEnabled && others.length === 0
    ? String.fromCharCode(high, low).codePointAt(0)
    : undefined;
}

/** The characters of a shorthand such as "\d"; none where they are not known exactly. */
function getShorthandSet(token: TokenOf<"meta">): CharacterSet | undefined {
  const set = getPositiveShorthandSet(token);
  return set && negate(set, token.negated);
}

function getPositiveShorthandSet(token: TokenOf<"meta">): CharacterSet | undefined {
  const { env, tables } = token.stateData;
  switch (token.shorthandClass) {
    case "digit":
      return token.matchesUnicode ? decimalDigits : asciiClasses.digit;
    case "word":
      return getWordSet(env.flavor, token.wordCharacterMode);
    case "space":
      return getWhitespaceSet(env.flavor, token);
    case "dot":
    case "non-newline": {
      const { lineTerminators } = tables;
      // A dot that stops only at a pair matches both of its halves.
      if (lineTerminators.join() === "\\r\\n") return undefined;
      const units = lineTerminatorCodeUnits(lineTerminators);
      return negate(rangesSet(...units.map((unit): CodePointRange => [unit, unit])));
    }
    case "horizontal-space":
      return env.flavor === "posix_ere" || env.flavor === "posix_bre"
        ? undefined
        : horizontalSpaces;
    case "vertical-space":
      return verticalSpaces;
    default:
      return undefined;
  }
}

function getPosixClassSet(token: TokenOf<"posix-class">): CharacterSet | undefined {
  const { posixClass, matchesUnicode, negated, stateData } = token;
  const { flavor } = stateData.env;
  const isUnicode = matchesUnicode && posixClass !== "ascii";
  let set = asciiClasses[posixClass];
  if (posixClass === "space") set = getWhitespaceSet(flavor, token);
  else if (isUnicode && posixClass === "digit") set = decimalDigits;
  else if (isUnicode && posixClass === "word") set = getWordSet(flavor, "unicode");
  else if (isUnicode) set = unicodeClasses[flavor]?.[posixClass];
  return set && negate(set, negated);
}

/** Whether a property is one of the named classes of POSIX, as `\p{Alpha}` is in Java and in POSIX patterns. */
export function isPosixProperty(token: Token | undefined): boolean {
  if (token?.type !== "unicode-property") return false;
  const { flavor } = token.stateData.env;
  const isPosix = flavor === "posix_ere" || flavor === "posix_bre";
  return isPosix ? asciiClasses[token.name.toLowerCase()] !== undefined : isJavaPosixName(token);
}

/** The characters of a property that Java takes for a class of ASCII. */
export function getJavaPosixSet(token: Token | undefined): CharacterSet | undefined {
  if (token?.type !== "unicode-property" || !isJavaPosixName(token)) return undefined;
  const set = asciiClasses[token.name.toLowerCase()];
  return set && negate(set, token.negated);
}

function isJavaPosixName({ name, kind, string, stateData }: TokenOf<"unicode-property">): boolean {
  return (
    stateData.env.flavor === "java" &&
    !stateData.flags.current.includes("U") &&
    kind !== "unknown" &&
    name !== "ASCII" &&
    string.slice("\\p{".length, -1) === name &&
    asciiClasses[name.toLowerCase()] !== undefined
  );
}

/** The characters of one token, or of the class that it opens. */
export function getMemberSet(token: Token | undefined): CharacterSet | undefined {
  const codePoint = getLiteralCodePoint(token);
  if (codePoint !== undefined) return rangesSet([codePoint, codePoint]);
  switch (token?.type) {
    case "char-class":
      if (token.kind === "left-bracket") return getClassSet(token);
      return token.kind === "empty" ? negate(emptySet, token.negated) : undefined;
    case "posix-class":
      return getPosixClassSet(token);
    case "unicode-property": {
      const { kind, name, negated, matchesStrings } = token;
      if (canonicalName(token) === "any") return negate(everything, negated);
      if (canonicalName(token) === "ascii") return negate(rangesSet([0, 127]), negated);
      const isKnown =
        (kind === "category" || kind === "binary") &&
        !matchesStrings &&
        (getJavaPosixSet(token) !== undefined || !isPosixProperty(token));
      return (
        getJavaPosixSet(token) ??
        (isKnown ? negate({ ...emptySet, properties: [{ kind, name }] }, negated) : undefined)
      );
    }
    case "meta":
      return token.shorthandClass === "any" ? everything : getShorthandSet(token);
    default:
      return undefined;
  }
}

/** What stands directly in a class and counts, nested classes by their openers alone. */
export function listMembers({ children = [] }: TokenOf<"char-class">): Token[] {
  return children.filter(
    (token) => !token.ignoreToken && token.type !== "comment" && token.kind !== "right-bracket",
  );
}

export function getClassSet(token: TokenOf<"char-class">): CharacterSet | undefined {
  if (token.classModifiers?.size) return getOperatorSet(token);
  const members = listMembers(token);
  const set = isComplementaryPair(members) ? everything : uniteMembers(members);
  return set && negate(set, token.negated);
}

function uniteMembers(members: readonly Token[]): CharacterSet | undefined {
  const sets: CharacterSet[] = [];
  for (const member of members) {
    if ("partOfRange" in member && member.partOfRange) continue;
    const set = member.type === "character-range" ? getRangeSet(member) : getMemberSet(member);
    if (!set) return undefined;
    sets.push(set);
  }
  return unite(sets);
}

function getRangeSet({ leftToken, rightToken }: TokenOf<"character-range">) {
  const first = getLiteralCodePoint(leftToken);
  const last = getLiteralCodePoint(rightToken);
  return first === undefined || last === undefined ? undefined : rangesSet([first, last]);
}

/** Whether the members are a shorthand and its opposite, which hold everything together. */
export function isComplementaryPair([a, b, ...others]: readonly Token[]): boolean {
  return (
    a?.type === "meta" &&
    b?.type === "meta" &&
    others.length === 0 &&
    a.shorthandClass !== undefined &&
    a.shorthandClass === b.shorthandClass &&
    Boolean(a.negated) !== Boolean(b.negated) &&
    a.matchesUnicode === b.matchesUnicode &&
    a.wordCharacterMode === b.wordCharacterMode
  );
}

/** The characters of a run of tokens, as of one class when it is several. */
export function getTokensSet(
  tokens: readonly Token[],
  allowsSeveral = false,
): CharacterSet | undefined {
  const [first] = tokens;
  if (!first) return undefined;
  if (tokens.length === 1) return getMemberSet(first);
  if (first.type === "char-class" && first.closeClass === tokens.at(-1)) return getClassSet(first);
  return allowsSeveral ? uniteMembers(tokens) : undefined;
}

/** Whether a class is negated before something is taken from it, and not behind that. */
export function negatesFirst({ stateData }: Token): boolean {
  return stateData.env.flavor === "dotnet";
}

/** The characters that are left of a class with one operator between plain ASCII characters. */
export function getOperatorSet(token: TokenOf<"char-class">): CharacterSet | undefined {
  // Letters would also stand for their other case.
  if (token.stateData.flags.current.includes("i")) return undefined;
  if (token.negated && !negatesFirst(token)) return undefined;
  const members = (token.children ?? []).filter(
    ({ ignoreToken, type }) => !ignoreToken && type !== "comment",
  );
  const at = members.findIndex(({ type }) => type === "char-class-modifier");
  const operator = members[at];
  const left = getAsciiSet(members.slice(0, at));
  const right = getAsciiSet(members.slice(at + 1));
  const isUnknown = operator?.error !== undefined || operator?.kind === "symmetric-difference";
  if (!left || left.negated || !right || isUnknown) return undefined;
  if (token.negated) {
    return right.negated
      ? rangesSet(...cutRanges(right.ranges, left.ranges, "outside"))
      : negate(rangesSet(...mergeRanges([...left.ranges, ...right.ranges])));
  }
  const keepsInside = (operator?.kind === "intersection") !== right.negated;
  return rangesSet(...cutRanges(left.ranges, right.ranges, keepsInside ? "inside" : "outside"));
}

const LAST_ASCII = 127;

/** The characters of one operand, when it holds nothing but ASCII characters and their ranges. */
function getAsciiSet(members: readonly Token[]): CharacterSet | undefined {
  const [first] = members;
  if (first?.type === "char-class" && first.closeClass === members.at(-1)) {
    if (first.classModifiers?.size) return undefined;
    const inner = getAsciiSet(listMembers(first));
    return inner && negate(inner, first.negated);
  }
  const ranges: CodePointRange[] = [];
  for (const member of members) {
    if ("partOfRange" in member && member.partOfRange) continue;
    const codePoint = getLiteralCodePoint(member);
    const range =
      member.type === "character-range"
        ? getRangeSet(member)?.ranges[0]
        : codePoint !== undefined && ([codePoint, codePoint] as const);
    if (!range || range[1] > LAST_ASCII) return undefined;
    ranges.push(range);
  }
  return rangesSet(...mergeRanges(ranges));
}

/**
 * The kind of a property. A script's bare name stands for more characters in PCRE2 than elsewhere, and some count
 * "Any" among the categories.
 */
export function getPropertyKind(token: TokenOf<"unicode-property">): UnicodePropertyKind {
  const { kind, string, stateData } = token;
  if (kind === "category" && canonicalName(token) === "any") return "binary";
  const isBare = !/[:=]/.test(string);
  // These two stand for what belongs to no script, or takes that of its neighbour.
  const isCommon = /^(?:common|inherited|zyyy|zinh|qaai)$/.test(canonicalName(token));
  return kind === "script" && isBare && !isCommon && stateData.env.flavor === "pcre2"
    ? "script-extension"
    : kind;
}
