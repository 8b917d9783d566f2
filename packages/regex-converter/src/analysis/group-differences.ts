/* How groups, and what repeats or calls them, match differently in two engines that both read them. */

import { isLookaround, isLookbehind, type Token, type TokenOf } from "@sievelab/regex-parser";
import { getLiteralCodePoint } from "../sets/token-sets.ts";
import { foldsAllLetters, hasManyForms, restrictsCase } from "./case-folding.ts";
import type { EnginePair } from "./engine-pair.ts";
import { findLookbehind, getExtent, holds, isInside } from "./token-places.ts";

/** How many rounds some engine refuses to count, or to lay out in its memory. */
const MOST_ROUNDS = 32_767;

export function quantifierDiffers(quantifier: TokenOf<"quantifier">, pair: EnginePair): boolean {
  const { differs, choices, captures } = pair;
  const { quantifiedToken: atom, from, to, position } = quantifier;
  const counts = from > 1 || (to > 1 && to !== Infinity);
  if (counts && countRounds(quantifier) > MOST_ROUNDS) return true;
  if (differs("hasOwnAssertions") && atom && isLookaround(atom)) return true;
  if (differs("outrunsClasses") && runsIntoClass(quantifier)) return true;
  const isOptional = from === 0 && to === 1;
  if (!atom || (to <= 1 && !isOptional)) return false;
  const part = { start: atom.position.start, end: position.end };
  const inside = captures.filter((group) => holds(part, group));
  const canBeEmpty = choices.canBeEmpty(atom);
  if (isOptional) {
    const showsRound = inside.length > 0 || choices.isOpen(part);
    return differs("avoidsEmptyRounds") && canBeEmpty && showsRound;
  }
  return (
    (differs("dropsEmptyRounds") && canBeEmpty && inside.length > 0) ||
    (differs("avoidsEmptyRounds") && canBeEmpty && choices.isOpen(part)) ||
    (differs("forgetsGroups") && inside.some((group) => canBePassedBy(group, atom, pair)))
  );
}

export function groupDiffers(group: TokenOf<"group">, pair: EnginePair): boolean {
  const { differs, captures } = pair;
  if (startsDifferently(group, pair)) return true;
  const isCondition = group.kind === "conditional" || group.kind === "define-structure";
  if (isCondition && differs("hasOwnAssertions")) {
    const condition = group.children?.[0]?.children?.[0];
    if ((condition && isLookaround(condition)) || findLookbehind(group)) return true;
  }
  const inside = captures.filter(
    (capture) => capture !== group && holds(getExtent(group), capture),
  );
  if (inside.length === 0) return false;
  const isSealed = group.kind === "atomic" || isLookaround(group);
  const isRepeatedAssertion = isLookaround(group) && isRepeatedIn(group, undefined);
  if (differs("hasOwnAssertions") && isRepeatedAssertion) return true;
  if (isSealed && differs("keepsStrayGroups")) {
    const isSure =
      !inside.some((capture) => canBePassedBy(capture, undefined, pair)) &&
      !isRepeatedIn(group, undefined);
    if (!isSure || group.kind.startsWith("negative")) return true;
  }
  if (!isLookbehind(group)) return false;
  // Engines look for the start of a lookbehind each in its own order.
  const hasOneLength = group.children?.every(({ matchLength }) => matchLength !== undefined);
  const isRepeated = inside.some((capture) => isRepeatedIn(capture, group));
  return !hasOneLength || (isRepeated && differs("looksBackwards"));
}

/** Whether a group at the pattern's start lets an engine look for matches in the wrong places. */
function startsDifferently(group: TokenOf<"group">, { tokens, differs }: EnginePair): boolean {
  const first = tokens.find(({ type }) => type !== "alternator" && type !== "inline-modifier");
  return (
    group === first &&
    ((differs("startsBehindLookahead") && group.kind === "positive-lookahead") ||
      (differs("searchesByFirstFlags") && /^\(\?[a-z]*[au][a-z]*:/.test(group.string)))
  );
}

export function referenceDiffers(token: TokenOf<"backreference">, pair: EnginePair): boolean {
  const { differs } = pair;
  const { referencedToken: group, stateData } = token;
  const takesUnsetOtherwise = differs("forgetsGroups") || differs("takesUnsetForEmpty");
  return (
    (takesUnsetOtherwise && !isSetBefore(group, token, pair)) ||
    ((takesUnsetOtherwise || differs("looksBackwards")) && sharesLookbehind(token, group)) ||
    (differs("sealsCalls") && isInside(token, group)) ||
    (stateData.flags.current.includes("i") && ignoresCaseDifferently(token, pair))
  );
}

function ignoresCaseDifferently(
  { referencedToken, stateData }: TokenOf<"backreference">,
  { tokens, target, differs }: EnginePair,
): boolean {
  return (
    (foldsAllLetters(target) && restrictsCase(stateData)) ||
    (differs("comparesSmallLetters") &&
      tokens.some((token) => hasManyForms(token) && isInside(token, referencedToken)))
  );
}

export function callDiffers(
  { kind, referencedToken: group }: TokenOf<"subroutine">,
  { differs, choices }: EnginePair,
): boolean {
  const called = kind === "pattern" || !group ? { start: 0, end: Infinity } : getExtent(group);
  return differs("sealsCalls") && choices.isOpen(called);
}

/** Whether a verb that does more than fail stands in an assertion, or where a condition is told. */
export function verbDiffers(
  { verbName, isStartVerb, parent }: TokenOf<"verb">,
  { differs }: EnginePair,
): boolean {
  if (!differs("hasOwnVerbs") || isStartVerb || /^F(?:AIL)?$/.test(verbName)) return false;
  let around = parent;
  while (around && !isLookaround(around)) around = around.parent;
  return around !== undefined;
}

/** The most rounds that a quantifier asks for by number, together with those around it. */
function countRounds({ quantifiedToken }: TokenOf<"quantifier">): number {
  let rounds = 1;
  for (let token: Token | undefined = quantifiedToken; token; token = token.parent) {
    const { from = 1, to = 1 } = token.quantifier ?? {};
    rounds *= Math.max(1, to === Infinity ? from : to);
  }
  return rounds;
}

/** Whether a class that leaves out characters beyond U+00FF is repeated right before another class. */
function runsIntoClass({ quantifiedToken: atom, parent, position }: TokenOf<"quantifier">) {
  if (atom?.type !== "char-class" || !atom.negated) return false;
  const isWide = atom.children?.some(
    (member) =>
      member.type === "character-range" && (getLiteralCodePoint(member.rightToken) ?? 0) > 0xff,
  );
  const next = parent?.children?.find(({ position: { start } }) => start >= position.end);
  return isWide === true && next?.type === "char-class";
}

/** Whether a match of the whole can leave a part out. */
function canBePassedBy(
  part: Token,
  whole: Token | undefined,
  { hasSiblings }: EnginePair,
): boolean {
  for (let token: Token | undefined = part; token && token !== whole; token = token.parent) {
    if (token.quantifier?.from === 0 || (token.type === "alternator" && hasSiblings(token))) {
      return true;
    }
  }
  return false;
}

function isRepeatedIn(part: Token, around: Token | undefined): boolean {
  for (let token: Token | undefined = part; token && token !== around; token = token.parent) {
    if (token.quantifier) return true;
  }
  return false;
}

/** Whether the order in which an engine goes through a lookbehind decides what a reference in it finds. */
function sharesLookbehind(reference: Token, group: Token | undefined): boolean {
  const around = findLookbehind(reference);
  return around !== undefined && isInside(group ?? reference, around);
}

/** Whether a group has always matched when the engine comes to a reference to it. */
function isSetBefore(group: Token | undefined, reference: Token, pair: EnginePair): boolean {
  if (group?.type !== "group" || !group.closeGroup) return false;
  if (group.closeGroup.position.end > reference.position.start) return false;
  const around = new Set<Token>();
  for (let outer = reference.parent; outer; outer = outer.parent) around.add(outer);
  let common: Token | undefined = group;
  while (common && !around.has(common)) {
    if (common.kind === "negative-lookahead" || common.kind === "negative-lookbehind") return false;
    common = common.parent;
  }
  return !canBePassedBy(group, common, pair);
}
