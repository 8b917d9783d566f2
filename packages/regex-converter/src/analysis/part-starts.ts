/*
 * Finds for the tokens of a pattern which characters they can begin with, and whether they can
 * match without taking one. Tokens are gone through from last to first, so that a group finds the
 * starts of its content already in the shared map. Calls and references look up the start of their
 * group after each pass, and the passes go on until none of them changes. Quantifiers are left out
 * of the stored starts and only come in where an alternative puts its children together. What
 * cannot be told gets the widest start.
 */
import {
  type GroupToken,
  isLookahead,
  isLookaround,
  type Token,
  type TokenOf,
} from "@sievelab/regex-parser";
import {
  anyCharacter,
  getFirstCharacters,
  getLineEnds,
  halves,
  type NextCharacters,
  none,
} from "./next-characters.ts";

/** How a part of a pattern can begin. */
export interface Start {
  /**
   * Only its own: what may stand behind it is not among them, even if it can be empty.
   */
  characters: NextCharacters;
  /** It can match without taking a character. */
  canBeEmpty: boolean;
}

/**
 * Members of a class are missing here, as the class has one start as a whole.
 */
export type PartStarts = ReadonlyMap<Token, Start>;

const emptyStart: Start = { characters: none, canBeEmpty: true };
export const unknownStart: Start = { characters: anyCharacter, canBeEmpty: true };

/** Finds how each part begins, whatever its quantifier says. */
export function findPartStarts(tokens: readonly Token[]): PartStarts {
  const starts = new Map<Token, Start>();
  // Those with an error stay out, as they have the unknown start in each round anyway.
  const calls = tokens.filter(
    ({ type, error }) => !error && (type === "subroutine" || type === "backreference"),
  );
  const roots = tokens.filter((token) => token.type === "alternator" && !token.parent);
  let isChanged = true;
  // A group may call itself, and comes before what refers to it, so starts are found in several rounds.
  while (isChanged) {
    // Goes over a copy, as reversing in place would turn the caller's list around.
    for (const token of [...tokens].reverse()) {
      if (token.parent?.type !== "char-class") starts.set(token, findStart(token, starts));
    }
    isChanged = false;
    // Starts only ever gain characters or become empty, so the rounds come to an end. In
    // "(a|(?1)b)" the call begins with nothing in the first round, the group thus with "a"; the
    // call then takes over "a", and the second round changes nothing more.
    for (const call of calls) {
      const start = findCallStart(call, roots, starts);
      const known = starts.get(call);
      if (known?.characters === start.characters && known.canBeEmpty === start.canBeEmpty) continue;
      starts.set(call, start);
      isChanged = true;
    }
  }
  return starts;
}

function findStart(token: Token, starts: PartStarts): Start {
  if (token.error) return unknownStart;
  const isMark = token.ignoreToken && token.type !== "alternator";
  if (isMark || token.kind === "decomposed-quoted-literal") return emptyStart;
  switch (token.type) {
    case "text":
    case "text-escape":
    case "posix-class":
    case "unicode-property":
      return { characters: getFirstCharacters(token), canBeEmpty: false };
    case "char-class":
      return token.kind === "right-bracket"
        ? emptyStart
        : { characters: getFirstCharacters(token), canBeEmpty: false };
    case "meta":
      return findMetaStart(token);
    case "alternator":
      // Goes from the last child to the first, so that "rest" is the start of all that stands
      // behind. For "a?b" it is first "b", not empty; then "a?" can be empty and adds its own,
      // which gives "a" and "b", still not empty.
      return token.children.reduceRight<Start>((rest, child) => {
        const { characters, canBeEmpty } = repeat(child, starts.get(child) ?? unknownStart);
        return canBeEmpty
          ? { characters: characters | rest.characters, canBeEmpty: rest.canBeEmpty }
          : { characters, canBeEmpty };
      }, emptyStart);
    case "group":
      return findGroupStart(token, starts);
    case "subroutine":
    case "backreference":
      // Nothing so far; the first round finds it.
      return starts.get(token) ?? { characters: none, canBeEmpty: false };
    default:
      return emptyStart;
  }
}

function findCallStart(call: Token, roots: readonly Token[], starts: PartStarts): Start {
  if (call.kind === "pattern") return joinStarts(roots.map((part) => starts.get(part)));
  const group = "referencedToken" in call ? call.referencedToken : undefined;
  const start = (group && starts.get(group)) ?? unknownStart;
  // A reference may ignore case where its group did not, and some engines take a group without a text for an empty one.
  return call.type === "backreference"
    ? {
        characters: anyCharacter & ~halves,
        canBeEmpty: start.canBeEmpty || canBeUnset(group, roots),
      }
    : start;
}

/** Whether the pattern can match without a group. */
function canBeUnset(group: Token | undefined, roots: readonly Token[]): boolean {
  // Climbs from group to group, past the alternator between them. In "(?:(a))?b" the inner group
  // has no choice of its own, but the outer one may be left out.
  for (let token = group; token; token = token.parent?.parent) {
    const alternatives = token.parent?.parent?.children ?? roots;
    if (token.quantifier?.from === 0 || alternatives.length > 1) return true;
  }
  // Without a known group the loop never runs, and the answer is yes.
  return group === undefined;
}

function findMetaStart(token: TokenOf<"meta">): Start {
  switch (token.kind) {
    case "short-hand":
    case "grapheme":
      return { characters: getFirstCharacters(token), canBeEmpty: false };
    case "anchor":
      // An end anchor takes nothing, but is not given as empty, so that what stands behind it adds
      // no characters. A quantified one counts as empty instead.
      return token.side === "end" && !token.quantifier
        ? { characters: getLineEnds(token), canBeEmpty: false }
        : emptyStart;
    default:
      return emptyStart;
  }
}

function findGroupStart(token: GroupToken, starts: PartStarts): Start {
  if (token.isClosing) return emptyStart;
  if (token.kind === "conditional" || token.kind === "scan-substring") return unknownStart;
  // A lookbehind says nothing about the character that comes next.
  if (isLookaround(token) && !isLookahead(token)) return emptyStart;
  if (token.kind === "negative-lookahead") return emptyStart;
  // A positive lookahead gets here too: in "(?=a)b" it fixes the first character as "a", and "b"
  // is not added.
  return joinStarts((token.children ?? []).map((part) => starts.get(part)));
}

/** The start of alternatives. */
export function joinStarts(starts: readonly (Start | undefined)[]): Start {
  const known = starts.map((start) => start ?? unknownStart);
  return {
    characters: known.reduce((all, { characters }) => all | characters, none),
    canBeEmpty: known.some(({ canBeEmpty }) => canBeEmpty),
  };
}

/** How a part begins together with its quantifier. */
export function repeat({ quantifier }: Token, start: Start): Start {
  return quantifier?.from === 0 ? { ...start, canBeEmpty: true } : start;
}
