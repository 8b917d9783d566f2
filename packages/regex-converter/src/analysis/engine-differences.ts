import {
  type GroupToken,
  isCapturingGroupOpener,
  isLookaround,
  isLookbehind,
  type ParseResult,
  type RegexFlavor,
  type Span,
  type StateView,
  type Token,
  type TokenOf,
} from "@sievelab/regex-parser";
import { canonicalName } from "../sets/property-names.ts";
import { getCharacter, getLiteralCodePoint } from "../sets/token-sets.ts";
import { hasTools } from "../target/portable-forms.ts";
import {
  changesWhenFolded,
  foldsAllLetters,
  hasCaseBeyond,
  hasManyForms,
  hasOddCase,
  holdsManyForms,
  ignoresWideCase,
  restrictsCase,
} from "./case-folding.ts";
import type { Choices } from "./choices.ts";
import { differIn, type Habit, hasHabit } from "./engine-habits.ts";
import { readsWholeCharacters, tellsHalves } from "./wide-characters.ts";

/** Whether the target's engine may go back into a part of the pattern that the source's never enters again. */
export function canReenter(part: Span, choices: Choices, target: RegexFlavor): boolean {
  return !choices.isOpen(part) && (hasHabit(target, "triesAllAtOnce") || !choices.isSlow(part));
}

/** The constructs with which two engines can find other matches, or other groups, although both read them alike. */
export function listEngineDifferences(
  { tokens, state }: ParseResult,
  target: StateView,
  choices: Choices,
): Token[] {
  const differs = (habit: Habit) => differIn(habit, state.env.flavor, target.env.flavor);
  const takesUnsetOtherwise = differs("forgetsGroups") || differs("takesUnsetForEmpty");
  const foldsAll = foldsAllLetters(target);
  const readsWhole = readsWholeCharacters(target);
  const roundsDiffer =
    differs("dropsEmptyRounds") || differs("avoidsEmptyRounds") || differs("forgetsGroups");
  const hasSiblings = ({ parent }: Token) =>
    parent?.kind === "conditional" ||
    (parent ? (parent.children?.length ?? 1) : state.context.patternAlternatives) > 1;
  const captures = tokens.filter((token) => isCapturingGroupOpener(token));

  const repeatsDifferently = (quantifier: TokenOf<"quantifier">) => {
    const { quantifiedToken: atom, from, to, position } = quantifier;
    const counts = from > 1 || (to > 1 && to !== Infinity);
    if (counts && countRounds(quantifier) > MOST_ROUNDS) return true;
    if (differs("hasOwnAssertions") && atom && isLookaround(atom)) return true;
    if (differs("outrunsClasses") && runsIntoClass(quantifier)) return true;
    const isOptional = from === 0 && to === 1;
    if (!roundsDiffer || !atom || (to <= 1 && !isOptional)) return false;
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
      (differs("forgetsGroups") && inside.some((group) => canBePassedBy(group, atom, hasSiblings)))
    );
  };
  const first = tokens.find(({ type }) => type !== "alternator" && type !== "inline-modifier");
  const startsDifferently = ({ kind, string }: Token) =>
    (differs("startsBehindLookahead") && kind === "positive-lookahead") ||
    (differs("searchesByFirstFlags") && /^\(\?[a-z]*[au][a-z]*:/.test(string));
  const groupsDifferently = (group: TokenOf<"group">) => {
    if (group === first && startsDifferently(group)) return true;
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
        !inside.some((capture) => canBePassedBy(capture, undefined, hasSiblings)) &&
        !isRepeatedIn(group, undefined);
      if (!isSure || group.kind.startsWith("negative")) return true;
    }
    if (!isLookbehind(group)) return false;
    // Engines look for the start of a lookbehind each in its own order.
    const hasOneLength = group.children?.every(({ matchLength }) => matchLength !== undefined);
    const isRepeated = inside.some((capture) => isRepeatedIn(capture, group));
    return !hasOneLength || (isRepeated && differs("looksBackwards"));
  };
  const callsDifferently = ({ kind, referencedToken: group }: TokenOf<"subroutine">) =>
    kind === "pattern" || !group
      ? choices.isOpen({ start: 0, end: Infinity })
      : choices.isOpen(getExtent(group));

  const readsHalves = ({ stateData }: Token) => readsWholeCharacters(stateData) !== readsWhole;
  const isLoneHalf = (token: Token, index: number) =>
    isSurrogate(getLiteralCodePoint(token)) &&
    [tokens.slice(index - 1, index + 1), tokens.slice(index, index + 2)].every((pair) =>
      isSurrogate(getCharacter(pair) ?? 0xd800),
    );

  const readsLetterOtherwise = (token: Token, index: number) => {
    const isBeyond = (getLiteralCodePoint(token) ?? 0) > 0xffff;
    const ignoresCase = ignoresWideCase(token);
    return (
      (ignoresCase &&
        (foldsAllLetters(token.stateData) !== foldsAll ||
          hasOddCase(token) ||
          (differs("knowsTwoCases") && hasManyForms(token)))) ||
      (isBeyond && differs("countsHalvesBehind") && findLookbehind(token) !== undefined) ||
      (readsHalves(token) && (isLoneHalf(token, index) || (isBeyond && ignoresCase)))
    );
  };

  const losesRestriction = (token: Token) =>
    foldsAll && restrictsCase(token.stateData) && hasCaseBeyond(token);
  const refersDifferently = (token: TokenOf<"backreference">) =>
    (foldsAll && restrictsCase(token.stateData)) ||
    (differs("comparesSmallLetters") &&
      tokens.some((each) => hasManyForms(each) && isInside(each, token.referencedToken)));
  // The tools that read POSIX patterns take the ends of ranges as they are.
  const foldsEndsOtherwise = hasTools(target.env.flavor) || differs("foldsEndsOfRanges");

  // Where nothing is the first way through the pattern, another way may still lead to a text.
  const canFindMore =
    state.flags.initial.includes("g") &&
    differs("triesAgainWithText") &&
    tokens.some(
      (token) => token.type === "alternator" && !token.parent && choices.canBeEmpty(token),
    );
  const skipped = canFindMore ? choices.matters[0] : undefined;
  const endless =
    state.flags.initial.includes("g") && differs("skipsNothingBehindText")
      ? findEndless(tokens, choices)
      : undefined;

  return tokens.filter((token, index) => {
    if (token === skipped || token === endless) return true;
    switch (token.type) {
      case "unicode-property":
        return (
          (asksForCase(token) &&
            (token.negated || canonicalName(token) === "lt" || differs("keepsCaseOfProperties"))) ||
          (differs("knowsOldUnicode") && /^(?:common|zyyy)$/.test(canonicalName(token))) ||
          (differs("knowsAssignedOnly") && canonicalName(token) === "c") ||
          (readsHalves(token) &&
            ((differs("missesWideMembers") && !commonCategories.test(canonicalName(token))) ||
              tellsHalves(token, choices)))
        );
      case "meta":
        if (token.kind === "grapheme" && differs("knowsOldUnicode")) return true;
        return readsHalves(token) && tellsHalves(token, choices);
      case "char-class-modifier":
        return differs("joinsAmpersands") && tokens[index + 1]?.string === "&";
      case "char-class":
        return readsHalves(token) && tellsHalves(token, choices);
      case "quantifier":
        return repeatsDifferently(token);
      case "group":
        return groupsDifferently(token);
      case "backreference":
        return (
          (takesUnsetOtherwise && !isSetBefore(token.referencedToken, token, hasSiblings)) ||
          ((takesUnsetOtherwise || differs("looksBackwards")) &&
            sharesLookbehind(token, token.referencedToken)) ||
          (differs("sealsCalls") && isInside(token, token.referencedToken)) ||
          (token.stateData.flags.current.includes("i") && refersDifferently(token))
        );
      case "character-range":
        return (
          token.stateData.flags.current.includes("i") &&
          (holdsManyForms(token) ||
            (foldsEndsOtherwise && changesWhenFolded(token)) ||
            losesRestriction(token))
        );
      case "text":
      case "text-escape":
        return (getLiteralCodePoint(token) ?? 0) > 127
          ? readsLetterOtherwise(token, index)
          : losesRestriction(token) ||
              (differs("joinsAmpersands") && isSplitOperator(tokens, index));
      case "verb":
        return differs("hasOwnVerbs") && steersAssertion(token);
      case "subroutine":
        return differs("sealsCalls") && callsDifferently(token);
      default:
        return false;
    }
  });
}

/** The quantifier of a pattern that matches nothing right behind what it has just matched, as "x*" does. */
function findEndless(tokens: readonly Token[], choices: Choices): Token | undefined {
  const whole = tokens.find(
    (token) =>
      token.type === "alternator" &&
      !token.parent &&
      token.matchLength === undefined &&
      token.children?.[0]?.kind !== "anchor" &&
      choices.canBeEmpty(token),
  );
  return whole && tokens.find((token) => token.type === "quantifier" && token.from === 0);
}

/** Letters, digits and punctuation: few of those in use are beyond U+FFFF. */
const commonCategories = /^(?:l[lu]?|nd?|p)$/;

/** How many rounds some engine refuses to count, or to lay out in its memory. */
const MOST_ROUNDS = 32_767;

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

/** Whether a class holds two ampersands with nothing but ignored blanks between them. */
function isSplitOperator(tokens: readonly Token[], index: number): boolean {
  const isAmpersand = (token: Token | undefined) =>
    token?.string === "&" && token.parent?.type === "char-class";
  if (!isAmpersand(tokens[index]) || !tokens[index + 1]?.ignoreToken) return false;
  return isAmpersand(tokens.slice(index + 1).find(({ ignoreToken }) => !ignoreToken));
}

function isSurrogate(codePoint: number | undefined): boolean {
  return codePoint !== undefined && codePoint >= 0xd800 && codePoint <= 0xdfff;
}

/** Whether a verb that does more than fail stands in an assertion, or where a condition is told. */
function steersAssertion({ verbName, isStartVerb, parent }: TokenOf<"verb">): boolean {
  if (isStartVerb || verbName === "F" || verbName === "FAIL") return false;
  let around = parent;
  while (around && !isLookaround(around)) around = around.parent;
  return around !== undefined;
}

/** Whether a property tells the case of letters although case is ignored. */
function asksForCase(token: TokenOf<"unicode-property">): boolean {
  const isCase = token.kind === "category" && /^l[ltu]$/.test(canonicalName(token));
  return isCase && token.stateData.flags.current.includes("i");
}

function getExtent(group: GroupToken): Span {
  return { start: group.position.start, end: (group.closeGroup ?? group).position.end };
}

function isInside(token: Token, group: GroupToken | undefined): boolean {
  return group !== undefined && holds(getExtent(group), token);
}

function holds({ start, end }: Span, { position }: Token): boolean {
  return position.start >= start && position.end <= end;
}

/** Whether a match of the whole can leave a part out. */
function canBePassedBy(
  part: Token,
  whole: Token | undefined,
  hasSiblings: (alternative: Token) => boolean,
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

function findLookbehind(token: Token): GroupToken | undefined {
  let around = token.parent;
  while (around && !isLookbehind(around)) around = around.parent;
  return around?.type === "group" ? around : undefined;
}

/** Whether a group has always matched when the engine comes to a reference to it. */
function isSetBefore(
  group: Token | undefined,
  reference: Token,
  hasSiblings: (alternative: Token) => boolean,
): boolean {
  if (group?.type !== "group" || !group.closeGroup) return false;
  if (group.closeGroup.position.end > reference.position.start) return false;
  const around = new Set<Token>();
  for (let outer = reference.parent; outer; outer = outer.parent) around.add(outer);
  let common: Token | undefined = group;
  while (common && !around.has(common)) {
    if (common.kind === "negative-lookahead" || common.kind === "negative-lookbehind") return false;
    common = common.parent;
  }
  return !canBePassedBy(group, common, hasSiblings);
}
