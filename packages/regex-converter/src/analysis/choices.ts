import { isLookahead, isLookaround, type Span, type Token } from "@sievelab/regex-parser";
import {
  anyCharacter,
  halves,
  type NextCharacters,
  none,
  others,
  overlap,
  patternEnd,
} from "./next-characters.ts";
import {
  findPartStarts,
  joinStarts,
  type PartStarts,
  repeat,
  type Start,
  unknownStart,
} from "./part-starts.ts";

/** The places where a pattern leaves an engine a choice: the next character does not tell which way to go. */
export interface Choices {
  /** Of these places, the quantifiers and alternatives where the first way may not be the longest one. */
  matters: readonly Token[];
  /** Whether an engine that goes back into a part of the pattern may find another way through it. */
  isOpen(part: Span): boolean;
  /**
   * Whether an engine that goes back into a part takes the same way again in smaller steps, as in "(?:a+|b)*". That
   * changes nothing but the time, which can grow without bounds.
   */
  isSlow(part: Span): boolean;
  /** Whether a quantifier takes as many rounds when it is lazy as when it is greedy. */
  isForced(quantifier: Token): boolean;
  /** Whether a part can match without taking a character, whatever its quantifier says. */
  canBeEmpty(part: Token): boolean;
  /** Whether a part may begin with a character outside ASCII. */
  takesOthers(part: Token): boolean;
  /**
   * Whether it shows that an engine takes a character beyond U+FFFF for two: it does not where a part runs on until a
   * character comes that it cannot take.
   */
  countsCharacters(part: Token): boolean;
}

export function findChoices(tokens: readonly Token[]): Choices {
  const starts = findPartStarts(tokens);
  const follows = findFollows(tokens, starts);
  const open: Span[] = [];
  const slow: Span[] = [];
  const matters: Token[] = [];
  const forced = new Set<Token>();
  const roots = tokens.filter((token) => token.type === "alternator" && !token.parent);

  for (const token of tokens) {
    if (token.type !== "quantifier" || token.from === token.to || !token.quantifiedToken) continue;
    const atom = token.quantifiedToken;
    const { characters, canBeEmpty } = starts.get(atom) ?? unknownStart;
    const follow = follows.get(atom) ?? anyCharacter;
    const isLazy = token.behavior === "lazy";
    const meetsItself = overlap(characters, follow);
    const isUnclear =
      canBeEmpty || (meetsItself && overlap(characters, getOtherFollow(atom, starts, follows)));
    if (isUnclear || isLazy) open.push(token.position);
    else if (meetsItself) slow.push(token.position);
    if (!canBeEmpty && !meetsItself && !canEnd(follow)) forced.add(token);
    const canStopEarly = isLazy && canEnd(follow);
    const decidesLength =
      isUnclear && (isLazy || atom.type === "group" || hasVariableRest(atom, roots));
    if (canStopEarly || decidesLength) matters.push(token);
  }
  for (const group of [undefined, ...tokens]) {
    const alternatives = group ? listAlternatives(group) : roots;
    const [first, second] = alternatives;
    if (!first || !second) continue;
    const follow = follows.get(first) ?? anyCharacter;
    const ways = alternatives.map((each) => starts.get(each) ?? unknownStart);
    const isUnclear = canBeginAlike(ways, follow);
    const hasEarlyGap = ways.slice(0, -1).some(({ canBeEmpty }) => canBeEmpty);
    if (isUnclear || hasEarlyGap) open.push(first.position);
    if (isUnclear || (hasEarlyGap && canEnd(follow))) matters.push(group ?? second);
  }
  const holds =
    ({ start, end }: Span) =>
    (place: Span) =>
      place.start >= start && place.end <= end;
  return {
    matters,
    isOpen: (part) => open.some(holds(part)),
    isSlow: (part) => slow.some(holds(part)),
    isForced: (quantifier) => forced.has(quantifier),
    canBeEmpty: (part) =>
      (starts.get(part) ?? unknownStart).canBeEmpty ||
      listAlternatives(part).some(({ matchLength }) => matchLength === 0),
    takesOthers: (part) => overlap((starts.get(part) ?? unknownStart).characters, others),
    countsCharacters: (part) => {
      const run = findRun(part, starts);
      const follow = (run && follows.get(run)) ?? anyCharacter;
      const canStopEarly = run?.quantifier?.behavior === "lazy" && canEnd(follow);
      return canStopEarly || overlap(follow, halves);
    },
  };
}

/** Whether the length of the match is still open behind a part, and does not end at the end of a line anyway. */
function hasVariableRest(part: Token, roots: readonly Token[]): boolean {
  for (let token: Token | undefined = part; token; token = token.parent?.parent) {
    if (token !== part && isRepeated(token)) return true;
    const siblings = token.parent?.children ?? [];
    const behind = siblings.slice(siblings.indexOf(token) + 1);
    if (behind.some(({ matchLength }) => matchLength === undefined)) return !endsWithLine(roots);
  }
  return false;
}

function getNextPart(part: Token): Token | undefined {
  const siblings = part.parent?.children ?? [];
  return siblings.find(
    ({ position, ignoreToken, type }) =>
      position.start >= part.position.end && !ignoreToken && type !== "comment",
  );
}

function getLastPart(alternative: Token | undefined): Token | undefined {
  return alternative?.children?.findLast(
    ({ ignoreToken, type, kind }) => !ignoreToken && type !== "comment" && kind !== "right-bracket",
  );
}

function endsWithLine(roots: readonly Token[]): boolean {
  return roots.every((alternative) => {
    const last = getLastPart(alternative);
    const isEnd = last?.type === "meta" && last.side === "end";
    const isAll =
      last?.type === "quantifier" &&
      last.to === Infinity &&
      last.behavior !== "lazy" &&
      last.quantifiedToken?.type === "meta" &&
      last.quantifiedToken.shorthandClass === "dot";
    return isEnd || isAll;
  });
}

/**
 * The endless repetition that a part is, at whose end it stands, or that follows it, and which takes the second half of a
 * character when the part has taken the first one.
 */
function findRun(part: Token, starts: PartStarts): Token | undefined {
  const { quantifier, parent } = part;
  if (quantifier) return quantifier.from <= 1 && quantifier.to === Infinity ? part : undefined;
  const next = getNextPart(part);
  const isEndless = next?.quantifier?.from === 0 && next.quantifier.to === Infinity;
  const nextStart = isEndless ? starts.get(next) : undefined;
  if (nextStart && overlap(nextStart.characters, halves)) return next;
  const group = parent?.parent;
  if (group?.kind !== "non-capturing" || getLastPart(parent) !== part) return undefined;
  const { characters } = starts.get(group) ?? unknownStart;
  return overlap(characters, halves) ? findRun(group, starts) : undefined;
}

function listAlternatives(token: Token): readonly Token[] {
  return token.type === "group" && token.kind !== "conditional" ? (token.children ?? []) : [];
}

const anything = anyCharacter | patternEnd;

type Follows = ReadonlyMap<Token, NextCharacters>;

/** What may stand behind each alternative and each part of one. */
function findFollows(tokens: readonly Token[], starts: PartStarts): Follows {
  const follows = new Map<Token, NextCharacters>();
  const called = new Set<Token | undefined>(
    tokens.flatMap((token) => (token.type === "subroutine" ? [token.referencedToken] : [])),
  );
  for (const token of tokens) {
    if (token.type !== "alternator" || token.kind === "char-class-quote") continue;
    // Behind a call of the group there may be anything.
    let follow = called.has(token.parent)
      ? anything
      : getInnerFollow(token.parent, starts, follows);
    follows.set(token, follow);
    for (const child of [...token.children].reverse()) {
      follows.set(child, follow);
      follow = putBefore(child, starts, follow);
    }
  }
  return follows;
}

/** What may stand behind the alternatives of a group, or of the whole pattern. */
function getInnerFollow(
  group: Token | undefined,
  starts: PartStarts,
  follows: Follows,
): NextCharacters {
  if (!group || isLookahead(group)) return patternEnd;
  if (isLookaround(group) || group.kind === "conditional") return anyCharacter;
  const follow = follows.get(group) ?? anyCharacter;
  return isRepeated(group) ? follow | (starts.get(group) ?? unknownStart).characters : follow;
}

function isRepeated({ quantifier }: Token): boolean {
  return quantifier !== undefined && quantifier.to > 1;
}

/** What may stand behind a part that fills an alternative, but for the same part once more. */
function getOtherFollow(part: Token, starts: PartStarts, follows: Follows): NextCharacters {
  const alternative = part.parent;
  const group = alternative?.parent;
  const isAlone = alternative?.children?.every(
    (token) =>
      token === part ||
      token === part.quantifier ||
      token.ignoreToken ||
      token.type === "quantifier-modifier" ||
      token.kind === "right-bracket",
  );
  const isKnown = alternative && follows.get(alternative) !== anything;
  if (!isAlone || !isKnown || !group || !isRepeated(group)) return anyCharacter;
  const others = (group.children ?? []).filter((each) => each !== alternative);
  const { characters } = joinStarts(others.map((each) => starts.get(each)));
  return characters | (follows.get(group) ?? anyCharacter);
}

/** What may stand before a part and what follows it. */
function putBefore(part: Token, starts: PartStarts, follow: NextCharacters): NextCharacters {
  const { characters, canBeEmpty } = repeat(part, starts.get(part) ?? unknownStart);
  if (!canBeEmpty) return characters;
  // Behind an assertion the pattern's end is no longer sure.
  return isAssertion(part) && canEnd(follow) ? anyCharacter : characters | follow;
}

function canEnd(follow: NextCharacters): boolean {
  return (follow & patternEnd) !== none;
}

function isAssertion(token: Token): boolean {
  return (
    isLookaround(token) ||
    token.type === "posix-word-boundary" ||
    (token.type === "meta" && (token.kind === "anchor" || token.kind === "word-boundary"))
  );
}

/** Whether the next character fits several alternatives. */
function canBeginAlike(alternatives: readonly Start[], follow: NextCharacters): boolean {
  let before = none;
  for (const { characters, canBeEmpty } of alternatives) {
    const all = canBeEmpty ? characters | follow : characters;
    if (overlap(before, all)) return true;
    before |= all;
  }
  return false;
}
