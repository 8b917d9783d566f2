import { type GroupToken, isLookaround, type TextToken, type Token } from "./tokens.ts";

/** How much text a token can match, in code units; undefined means unknown, and a maximum can be infinite. */
export interface MatchLength {
  min: number | undefined;
  max: number | undefined;
  /** The pattern's structure bounds the maximum: no unbounded repetition takes part. */
  isStructurallyLimited: boolean;
}

/** Where a token keeps its length; unset while later tokens decide about it and nobody has asked. */
export const knownLength = Symbol("knownLength");

/** Of a group: its length without its own quantifier, which is what references share. */
const bodyLengths = new WeakMap<GroupToken, MatchLength>();

const unknownLength: MatchLength = { min: undefined, max: undefined, isStructurallyLimited: false };
const zeroLength: MatchLength = { min: 0, max: 0, isStructurallyLimited: true };
const oneUnit: MatchLength = { min: 1, max: 1, isStructurallyLimited: true };

/** The length of a text whose least and greatest agree. The two common ones are shared by all tokens. */
export function exactMatchLength(length: number): MatchLength {
  if (length === 0) return zeroLength;
  return length === 1 ? oneUnit : { min: length, max: length, isStructurallyLimited: true };
}

/** Replaces a token's lengths. */
export function setMatchLength(token: Token, length: MatchLength): void {
  token[knownLength] = length;
}

/** The least length of a text repeated at least `count` times. */
function multiplyMinLength(length: number | undefined, count: number): number | undefined {
  if (count === 0) return 0;
  return length === undefined ? undefined : length * count;
}

/** The greatest length of a text repeated at most `count` times. */
function multiplyMaxLength(length: number | undefined, count: number): number | undefined {
  // Zero times an unbounded count would be no number.
  if (count === 0 || length === 0) return 0;
  return length === undefined ? undefined : length * count;
}

/** The length of a token's text repeated as its quantifier says. */
export function applyQuantifierToLength(length: MatchLength, token: Token): MatchLength {
  const { quantifier } = token;
  if (!quantifier) return length;
  return {
    min: multiplyMinLength(length.min, quantifier.from),
    max: multiplyMaxLength(length.max, quantifier.to),
    isStructurallyLimited: length.isStructurallyLimited && Number.isFinite(quantifier.to),
  };
}

/** The length of a quoted literal, whose quantifier repeats its last character only. */
export function quotedLiteralMatchLength(token: TextToken): MatchLength {
  const { content = "", lastCharacter = "", quantifier } = token;
  const length = content.length;
  if (!quantifier) return { min: length, max: length, isStructurallyLimited: true };
  const once = length - lastCharacter.length;
  const min = multiplyMinLength(lastCharacter.length, quantifier.from);
  const max = multiplyMaxLength(lastCharacter.length, quantifier.to);
  return {
    min: min === undefined ? undefined : once + min,
    max: max === undefined ? undefined : once + max,
    isStructurallyLimited: Number.isFinite(max),
  };
}

/** A token with its quantifier, or a group's body without it, which is what references share. */
type Part = { of: "token"; token: Token } | { of: "body"; token: GroupToken };

/** A part whose length is being worked out; `lengths` holds those of its dependencies so far. */
interface Frame {
  part: Part;
  dependencies: Part[];
  lengths: MatchLength[];
}

type InProgress = Record<Part["of"], Set<Token>>;

/**
 * Works out a token's length, storing what it learns on the way.
 *
 * It keeps its own stack, so deep nesting is harmless, and a group that refers to itself has the unknown length. A
 * length read before the end of the pattern is fixed without the tokens that follow.
 */
export function computeMatchLength(token: Token): MatchLength {
  const inProgress: InProgress = { token: new Set(), body: new Set() };
  const known = settlePart(tokenPart(token), inProgress);
  if (known) return known;
  let frame = openFrame(tokenPart(token), inProgress);
  const waiting: Frame[] = [];
  for (;;) {
    const { part, dependencies, lengths } = frame;
    const next = dependencies[lengths.length];
    if (next) {
      const length = settlePart(next, inProgress);
      if (length) {
        lengths.push(length);
      } else {
        waiting.push(frame);
        frame = openFrame(next, inProgress);
      }
      continue;
    }
    const length = combineLengths(frame);
    inProgress[part.of].delete(part.token);
    const below = waiting.pop();
    if (!below) return length;
    below.lengths.push(length);
    frame = below;
  }
}

function openFrame(part: Part, inProgress: InProgress): Frame {
  inProgress[part.of].add(part.token);
  return { part, dependencies: listDependencies(part), lengths: [] };
}

/** The length of a part that needs no other part's length. */
function settlePart(part: Part, inProgress: InProgress): MatchLength | undefined {
  if (inProgress[part.of].has(part.token)) return unknownLength;
  if (part.of === "body") {
    const group = part.token;
    if (group.error) return unknownLength;
    return group.isClosing || isLookaround(group) ? zeroLength : bodyLengths.get(group);
  }
  const { token } = part;
  // A delimiter only has to be written otherwise, and is as long as ever.
  if (token.error && token.kind !== "unescaped-delimiter") return unknownLength;
  return token[knownLength] ?? (isReferenceWithoutTarget(token) ? unknownLength : undefined);
}

function isReferenceWithoutTarget(token: Token): boolean {
  return (token.type === "backreference" || token.type === "subroutine") && !token.referencedToken;
}

function listDependencies(part: Part): Part[] {
  if (part.of === "body") return (part.token.children ?? []).map(tokenPart);
  const { token } = part;
  switch (token.type) {
    case "alternator":
      return token.children.map(tokenPart);
    case "group":
      return [{ of: "body", token }];
    case "backreference":
    case "subroutine":
      return token.referencedToken ? [{ of: "body", token: token.referencedToken }] : [];
    default:
      throw new Error(`Dynamic length token in default branch: ${token.type}`);
  }
}

function tokenPart(token: Token): Part {
  return { of: "token", token };
}

function combineLengths({ part, lengths }: Frame): MatchLength {
  if (part.of === "body") {
    const length = alternativesLength(
      lacksAlternative(part.token) ? [...lengths, zeroLength] : lengths,
    );
    bodyLengths.set(part.token, length);
    return length;
  }
  const { token } = part;
  const once =
    token.type === "alternator" ? sequenceLength(lengths) : (lengths[0] ?? unknownLength);
  const length = applyQuantifierToLength(once, token);
  setMatchLength(token, length);
  return length;
}

/** Whether a group stands for an empty alternative too; the older PCRE measures a conditional without it. */
function lacksAlternative({ kind, children, stateData }: GroupToken): boolean {
  return kind === "conditional" && children?.length === 1 && stateData.env.flavor !== "pcre";
}

function alternativesLength(lengths: readonly MatchLength[]): MatchLength {
  const [first, ...others] = lengths;
  if (!first) return zeroLength;
  return others.reduce((total, length) => joinLengths(total, length, Math.min, Math.max), first);
}

function sequenceLength(lengths: readonly MatchLength[]): MatchLength {
  const add = (a: number, b: number) => a + b;
  return lengths.reduce((total, length) => joinLengths(total, length, add, add), zeroLength);
}

/** Joins two lengths; an unknown one makes the whole unknown. */
function joinLengths(
  a: MatchLength,
  b: MatchLength,
  joinMin: (a: number, b: number) => number,
  joinMax: (a: number, b: number) => number,
): MatchLength {
  if (a.min === undefined || a.max === undefined || b.min === undefined || b.max === undefined) {
    return unknownLength;
  }
  return {
    min: joinMin(a.min, b.min),
    max: joinMax(a.max, b.max),
    isStructurallyLimited: a.isStructurallyLimited && b.isStructurallyLimited,
  };
}
