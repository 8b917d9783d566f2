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
import {
  changesWhenFolded,
  foldsAllLetters,
  hasManyForms,
  hasOddCase,
  holdsManyForms,
  ignoresWideCase,
} from "./case-folding.ts";
import type { Choices } from "./choices.ts";
import { readsWholeCharacters, tellsHalves } from "./wide-characters.ts";

/** What engines do each in its own way where the same pattern means the same. */
const habits = {
  /** Of several ways through a pattern they take the longest. */
  takesLongest: ["posix_ere", "posix_bre"],
  /** A group in a repetition loses its text when a round passes it by, and no text counts as an empty one. */
  forgetsGroups: ["javascript"],
  /** A repetition ends without the round that takes nothing. */
  dropsEmptyRounds: ["javascript", "golang", "rust", "posix_ere", "posix_bre"],
  /** A round that takes nothing is tried again in another way. */
  avoidsEmptyRounds: ["javascript"],
  /** A reference to a group without a text matches nothing, and does not fail. */
  takesUnsetForEmpty: ["javascript", "posix_ere", "posix_bre"],
  /** Ignoring case, they know a small and a capital form of each letter, and no others. */
  knowsTwoCases: ["dotnet"],
  /** Ignoring case, they ignore it at both ends of a range before they fill it. */
  foldsEndsOfRanges: ["posix_ere", "posix_bre"],
  /** Ignoring case, they still tell capitals from small letters where a property asks for them. */
  keepsCaseOfProperties: ["pcre"],
  /** Lookbehinds count a character beyond U+FFFF twice, and miss what stands before it. */
  countsHalvesBehind: ["java"],
  /** Behind a match of nothing they look for one with text in the same place. */
  triesAgainWithText: ["pcre", "pcre2", "python"],
  /** Lookbehinds go from right to left. */
  looksBackwards: ["javascript", "dotnet"],
  /** A group keeps what it has matched in an assertion or atomic group that was of no use in the end. */
  keepsStrayGroups: ["java"],
  /** What a called group has matched is never tried in another way, nor is a group that refers to itself. */
  sealsCalls: ["pcre"],
  /** A verb in an assertion or a condition steers what is around it in another way. */
  hasOwnVerbs: ["pcre"],
  /** The category of other characters leaves out those that are not assigned. */
  knowsAssignedOnly: ["golang"],
  /** Of two changes of case in a row, a replacement's next character follows the second one only. */
  dropsFirstCaseChange: ["posix_ere", "posix_bre"],
  /** All ways are tried at once, so that none is slow. */
  triesAllAtOnce: ["golang", "rust", "posix_ere", "posix_bre"],
} as const satisfies Record<string, readonly RegexFlavor[]>;

type Habit = keyof typeof habits;

function isSurrogate(codePoint: number | undefined): boolean {
  return codePoint !== undefined && codePoint >= 0xd800 && codePoint <= 0xdfff;
}

function hasHabit(flavor: RegexFlavor, habit: Habit): boolean {
  const flavors: readonly RegexFlavor[] = habits[habit];
  return flavors.includes(flavor);
}

export function differIn(habit: Habit, a: RegexFlavor, b: RegexFlavor): boolean {
  return hasHabit(a, habit) !== hasHabit(b, habit);
}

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

  const repeatsDifferently = ({
    quantifiedToken: atom,
    from,
    to,
    position,
  }: TokenOf<"quantifier">) => {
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
  const groupsDifferently = (group: TokenOf<"group">) => {
    const inside = captures.filter(
      (capture) => capture !== group && holds(getExtent(group), capture),
    );
    if (inside.length === 0) return false;
    const isSealed = group.kind === "atomic" || isLookaround(group);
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

  // Where nothing is the first way through the pattern, another way may still lead to a text.
  const canFindMore =
    state.flags.initial.includes("g") &&
    differs("triesAgainWithText") &&
    tokens.some(
      (token) => token.type === "alternator" && !token.parent && choices.canBeEmpty(token),
    );
  const skipped = canFindMore ? choices.matters[0] : undefined;

  return tokens.filter((token, index) => {
    if (token === skipped) return true;
    switch (token.type) {
      case "unicode-property":
        return (
          (asksForCase(token) &&
            (token.negated || canonicalName(token) === "lt" || differs("keepsCaseOfProperties"))) ||
          (differs("knowsAssignedOnly") && canonicalName(token) === "c") ||
          (readsHalves(token) && tellsHalves(token, choices))
        );
      case "meta":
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
          (differs("sealsCalls") && isInside(token, token.referencedToken))
        );
      case "character-range":
        return (
          token.stateData.flags.current.includes("i") &&
          (holdsManyForms(token) || (differs("foldsEndsOfRanges") && changesWhenFolded(token)))
        );
      case "text":
      case "text-escape":
        return (getLiteralCodePoint(token) ?? 0) > 127 && readsLetterOtherwise(token, index);
      case "verb":
        return differs("hasOwnVerbs") && steersAssertion(token);
      case "subroutine":
        return differs("sealsCalls") && callsDifferently(token);
      default:
        return false;
    }
  });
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
