import type { ParseResult, RegexFlavor, Span, StateView, Token } from "@sievelab/regex-parser";
import {
  classDiffers,
  propertyDiffers,
  rangeDiffers,
  textDiffers,
} from "./character-differences.ts";
import type { Choices } from "./choices.ts";
import { hasHabit } from "./engine-habits.ts";
import { type EnginePair, pairEngines } from "./engine-pair.ts";
import {
  callDiffers,
  groupDiffers,
  quantifierDiffers,
  referenceDiffers,
  verbDiffers,
} from "./group-differences.ts";

/** Whether the target's engine may go back into a part of the pattern that the source's never enters again. */
export function canReenter(part: Span, choices: Choices, target: RegexFlavor): boolean {
  return !choices.isOpen(part) && (hasHabit(target, "triesAllAtOnce") || !choices.isSlow(part));
}

/** The constructs with which two engines can find other matches, or other groups, although both read them alike. */
export function listEngineDifferences(
  source: ParseResult,
  target: StateView,
  choices: Choices,
): Token[] {
  const pair = pairEngines(source, target, choices);
  const searchesOn = source.state.flags.initial.includes("g") ? findEmptyMatches(pair) : [];
  return source.tokens.filter(
    (token, index) => searchesOn.includes(token) || tokenDiffers(token, index, pair),
  );
}

function tokenDiffers(token: Token, index: number, pair: EnginePair): boolean {
  switch (token.type) {
    case "text":
    case "text-escape":
      return textDiffers(token, index, pair);
    case "unicode-property":
      return propertyDiffers(token, pair);
    case "meta":
    case "char-class":
      return classDiffers(token, pair);
    case "char-class-modifier":
      return pair.differs("joinsAmpersands") && pair.tokens[index + 1]?.string === "&";
    case "character-range":
      return rangeDiffers(token, pair);
    case "quantifier":
      return quantifierDiffers(token, pair);
    case "group":
      return groupDiffers(token, pair);
    case "backreference":
      return referenceDiffers(token, pair);
    case "subroutine":
      return callDiffers(token, pair);
    case "verb":
      return verbDiffers(token, pair);
    default:
      return false;
  }
}

/** What tells whether an engine that looks for all matches finds one that is empty, or another one in its place. */
function findEmptyMatches({ tokens, choices, differs }: EnginePair): (Token | undefined)[] {
  const alternatives = tokens.filter((token) => token.type === "alternator" && !token.parent);
  const empty = alternatives.filter((token) => choices.canBeEmpty(token));
  // Where nothing is the first way through the pattern, another way may still lead to a text.
  const isSkipped = differs("triesAgainWithText") && empty.length > 0;
  // As "x*" matches nothing right behind what it has just matched.
  const isEndless =
    differs("skipsNothingBehindText") &&
    alternatives.some(
      ({ matchLength, children }) =>
        matchLength === undefined &&
        children?.[0]?.kind !== "anchor" &&
        children?.every(
          (part) =>
            part.quantifier?.from === 0 || part.kind === "anchor" || choices.canBeEmpty(part),
        ),
    );
  return [
    isSkipped ? choices.matters[0] : undefined,
    isEndless ? tokens.find((token) => token.type === "quantifier" && token.from === 0) : undefined,
  ];
}
