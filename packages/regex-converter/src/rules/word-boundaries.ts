/*
 * Turns a word boundary into a spelling the target can hold: lookarounds built from the source's
 * exact word characters, an edge token of the target's own, or a plain `\b` as an approximation.
 * The rule works out the character set and the side of the word once, then gives approximableRule
 * two callbacks that share them: one lists the candidate spellings, the other rates the tokens of
 * an output as exact, approximate or none. An undefined set means the word characters are not
 * known exactly; it rules out the lookarounds and leaves flavour and mode as the basis for
 * comparing two boundaries.
 */
import type { StateView, Token, TokenOf } from "@sievelab/regex-parser";
import { getFirstCharacters, nonWordCharacters, overlap } from "../analysis/next-characters.ts";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { message, warning } from "../messages.ts";
import type { ConversionRule, RuleOutput } from "../repair/conversion-rule.ts";
import { type CharacterSet, setsEqual } from "../sets/character-set.ts";
import { getWordSet } from "../sets/flavor-sets.ts";
import { getClassSet, getLiteralCodePoint, getMemberSet } from "../sets/token-sets.ts";
import { spellClassContent } from "../target/spell-set.ts";
import { getGroupTexts, listFormsAt, renderAll } from "../target/target-syntax.ts";
import { approximableRule, type Likeness } from "./approximable-rule.ts";
import type { RuleContext } from "./rule-context.ts";

type BoundaryToken = TokenOf<"meta" | "posix-word-boundary">;

/** What flavours write for the places where a word starts and ends. */
const edgeTexts: Readonly<Record<string, readonly string[]>> = {
  start: ["\\<", "[[:<:]]"],
  end: ["\\>", "[[:>:]]"],
};

const reason = message("Lookarounds test the source word characters without consuming them.");

/** The characters on whose edges the boundary stands; none where they are not known exactly. */
function getBoundarySet({ stateData, wordCharacterMode }: BoundaryToken): CharacterSet | undefined {
  const { flavor } = stateData.env;
  // Java's boundaries know other letters than its words do.
  if (flavor === "java" && !stateData.flags.current.includes("U")) return undefined;
  const set = getWordSet(flavor, wordCharacterMode);
  // .NET counts the joiners 8204 and 8205 as word characters at a boundary, though its `\w` leaves
  // them out. They go into a copy, as getWordSet hands out a shared table entry.
  return set && flavor === "dotnet" && wordCharacterMode === "unicode"
    ? { ...set, ranges: [...set.ranges, [8204, 8205]] }
    : set;
}

function isBoundary(token: Token | undefined): token is BoundaryToken {
  return token?.type === "posix-word-boundary" || token?.kind === "word-boundary";
}

function isNegated(token: BoundaryToken): boolean {
  return token.type === "meta" && token.negated === true;
}

export function wordBoundaryRule(
  token: BoundaryToken,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule {
  const { mode, target } = context;
  const set = getBoundarySet(token);
  const { matches = "both" } = token;
  // A boundary for both sides may still be tied to one by its neighbours: in `\bfoo` the f makes
  // place "start", so a target's `\<` can stand for it. Otherwise it stays "both", which has no
  // entry in edgeTexts.
  const place = matches === "both" ? (findPlace(token) ?? matches) : matches;
  const inexact = warning("word-boundary-semantics", token.position);
  const isNamed = token.type === "posix-word-boundary";
  // The ASCII word set ends at 122, so it gives false here; a property, or a range such as 8204 to
  // 8205, gives true.
  const holdsMoreThanAscii =
    set !== undefined && (set.properties.length > 0 || set.ranges.some(([, last]) => last > 127));
  const hasUnicodeMode = ["pcre", "pcre2", "javascript", "rust"].includes(target.flavor);
  const compare = (
    { tokens }: { tokens: readonly Token[] },
    { isAssertion, isApproximate }: RuleOutput,
  ): Likeness => {
    // Has to come first, or a boundary offered as the nearest form could be rated exact further
    // down.
    if (isApproximate && tokens.some(isBoundary)) return "approximate";
    if (isAssertion && set && tokens.length > 1) {
      const classes = tokens.filter(({ kind }) => kind === "left-bracket");
      const isWord = (each: Token) =>
        each.type === "char-class" && setsEqual(getClassSet(each), set);
      // The length is checked because `every` also holds for an empty list, which would make an
      // assertion without classes exact.
      if (classes.length > 0 && classes.every(isWord)) return "exact";
    }
    // Takes the source's own side or the one its neighbours prove, but keeps `\b` and `\B` apart.
    const isSamePlace = (each: Token): each is BoundaryToken =>
      isBoundary(each) &&
      (each.matches === token.matches || each.matches === place) &&
      isNegated(each) === isNegated(token);
    const [first, ...others] = tokens;
    if (first && others.length === 0 && isSamePlace(first) && hasSameWords(token, first)) {
      return "exact";
    }
    // The side agrees but the words differ, or other tokens stand beside the boundary.
    return tokens.some(isSamePlace) ? "approximate" : "none";
  };
  return approximableRule(token, node, context, {
    requirements: {
      unicodeMode: holdsMoreThanAscii && hasUnicodeMode && (mode === "exact" || isNamed),
    },
    warning: inexact,
    compare,
    listCandidates(state) {
      const assertion = set && spellAssertion(token, set, state);
      const forms = [
        ...listFormsAt(state, "meta", false),
        ...listFormsAt(state, "posix-word-boundary", false),
      ];
      const near = spellNearest(token, state);
      const nearest = near
        ? [{ isApproximate: true, warnings: [inexact], emission: { body: near, reason } }]
        : [];
      const written = renderAll(forms).find(({ text }) => edgeTexts[place]?.includes(text));
      // Loose mode puts the nearest form in front of the exact lookarounds; in other modes it is
      // the last resort.
      return [
        ...(mode === "loose" ? nearest : []),
        ...(assertion ? [{ isAssertion: true, emission: { body: assertion, reason } }] : []),
        ...(written ? [{ emission: { body: written.text, reason } }] : []),
        ...nearest,
      ];
    },
  });
}

/** The side of a word at which a boundary can only stand, as the character next to it is always one of a word. */
function findPlace(token: BoundaryToken): "start" | "end" | undefined {
  if (isNegated(token)) return undefined;
  // Ignored tokens are dropped first, so that the neighbours by index are ones that count. A token
  // without a parent gets an empty list and no place.
  const siblings = token.parent?.children?.filter(({ ignoreToken }) => !ignoreToken) ?? [];
  const index = siblings.indexOf(token);
  const next = siblings[index + 1];
  // A quantifier from 0 lets the character be absent: `\bx+` gives "start", `\bx*` proves nothing.
  if (next && next.quantifier?.from !== 0 && isWordCharacter(next)) return "start";
  const before = siblings[index - 1];
  // A quantifier is a sibling of its own behind what it repeats, so the search steps through it.
  // For `[a-z]+\b` it then goes from the class's closing bracket to its opener, whose set is
  // known, and gives "end".
  const previous = before?.type === "quantifier" ? before.quantifiedToken : before;
  const isSure = before?.type !== "quantifier" || before.from > 0;
  const character = previous?.type === "char-class" ? (previous.openClass ?? previous) : previous;
  return character && isSure && isWordCharacter(character) ? "end" : undefined;
}

/** The start or the end of a word as any boundary, with a look at the character that tells which one it is. */
function spellNearest(token: BoundaryToken, state: StateView): string | undefined {
  const { matches } = token;
  if (matches !== "start" && matches !== "end") return undefined;
  const forms = renderAll(listFormsAt(state, "meta", false)).map(({ text }) => text);
  const hasOwn = edgeTexts[matches]?.some((text) => forms.includes(text));
  // A target with its own edge token needs no approximation, and one without `\b` has nothing to
  // build it from.
  if (hasOwn || !forms.includes("\\b")) return undefined;
  // The neighbour already settles the side, so `\<foo` becomes `\bfoo`; without one, `\<` becomes
  // `\b(?=\w)` and `\>` becomes `\b(?<=\w)`.
  if (findPlace(token) === matches) return "\\b";
  const around = getGroupTexts(
    state,
    matches === "start" ? "positive-lookahead" : "positive-lookbehind",
  );
  return around && `\\b${around.opening}\\w${around.closing}`;
}

function isWordCharacter(token: Token): boolean {
  const isCharacter = getLiteralCodePoint(token) !== undefined || getMemberSet(token) !== undefined;
  // One possible first character outside words is enough to fail, so `[a-z]` passes and `[a-z-]`
  // does not.
  return isCharacter && !overlap(getFirstCharacters(token), nonWordCharacters);
}

function hasSameWords(a: BoundaryToken, b: BoundaryToken): boolean {
  const set = getBoundarySet(a);
  if (set) return setsEqual(set, getBoundarySet(b));
  // Without a known set, two boundaries are the same only if both are unknown and share library
  // and mode; the two POSIX flavours count as one library.
  const toLibrary = ({ stateData }: BoundaryToken) =>
    stateData.env.flavor.startsWith("posix") ? "posix" : stateData.env.flavor;
  return (
    getBoundarySet(b) === undefined &&
    toLibrary(a) === toLibrary(b) &&
    a.wordCharacterMode === b.wordCharacterMode
  );
}

/** Tests the characters on both sides; nothing where the target cannot. */
function spellAssertion(
  token: BoundaryToken,
  set: CharacterSet,
  state: StateView,
): string | undefined {
  const content = spellClassContent(set, state);
  if (content === undefined) return undefined;
  const word = `[${content}]`;
  const look = (
    kind:
      | "positive-lookahead"
      | "negative-lookahead"
      | "positive-lookbehind"
      | "negative-lookbehind",
  ) => {
    const texts = getGroupTexts(state, kind);
    return texts && texts.opening + word + texts.closing;
  };
  const wordAhead = look("positive-lookahead");
  const noneAhead = look("negative-lookahead");
  const wordBehind = look("positive-lookbehind");
  const noneBehind = look("negative-lookbehind");
  // All four are required, even for a half boundary that uses just one of them.
  if (!wordAhead || !noneAhead || !wordBehind || !noneBehind) return undefined;
  switch (token.matches) {
    case "start":
      // The outer side is a negative look, not a look at a non-word character, because it must
      // also hold at the edge of the text, where there is no character.
      return noneBehind + wordAhead;
    case "end":
      return wordBehind + noneAhead;
    case "start-half":
      return noneBehind;
    case "end-half":
      return noneAhead;
    default: {
      const either = getGroupTexts(state, "non-capturing");
      // With w for the class, `\b` becomes `(?:(?<!w)(?=w)|(?<=w)(?!w))`, and `\B` swaps the two
      // looks ahead. The group keeps the alternation from splitting the pattern around it.
      const [afterNone, afterWord] = isNegated(token)
        ? [noneAhead, wordAhead]
        : [wordAhead, noneAhead];
      return (
        either &&
        `${either.opening}${noneBehind}${afterNone}|${wordBehind}${afterWord}${either.closing}`
      );
    }
  }
}
