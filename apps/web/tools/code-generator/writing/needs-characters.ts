import { getLiteralCodePoint, getMemberSet } from "@sievelab/regex-converter/character-sets";
import { type Choices, findChoices } from "@sievelab/regex-converter/choices";
import type { ParseResult, Token } from "@sievelab/regex-parser";
import { leaveAscii } from "./flags.ts";

/**
 * Whether a program that reads bytes would cut letters beyond ASCII in half, or take a part of one for something else.
 * The pattern alone decides it: a program meets other texts than those in the window.
 */
export function needsCharacters({ source, tokens }: ParseResult): boolean {
  if (leaveAscii([source])) return true;
  const choices = findChoices(tokens);
  return tokens.some((token) => {
    if (token.type === "alternator") return !token.parent && canMatchWithin(token, choices);
    if (token.type === "meta" && token.kind === "word-boundary") {
      return token.string === "\\B" || token.matchesUnicode === true;
    }
    return takesCharacter(token) && !isSoundForBytes(token, choices);
  });
}

/** What takes letters beyond ASCII apart where bytes are read, and classes by name hold ASCII alone. */
export function listCuts(tokens: readonly Token[]): Token[] {
  const choices = findChoices(tokens);
  return tokens.filter((token) => {
    if (token.parent?.type === "char-class") return false;
    const isWritten = token.type === "text-escape" || token.quantifier !== undefined;
    const members = token.type === "char-class" ? (token.children ?? []) : isWritten ? [token] : [];
    const isWide = members.some((member) => (getLiteralCodePoint(member) ?? 0) > 127);
    return isWide || (getMemberSet(token)?.negated === true && choices.countsCharacters(token));
  });
}

/** Whether it finds an empty match within a letter beyond ASCII where bytes are read. */
export function matchesBetweenBytes(tokens: readonly Token[]): boolean {
  const choices = findChoices(tokens);
  return tokens.some(
    (token) => token.type === "alternator" && !token.parent && canMatchWithin(token, choices),
  );
}

function takesCharacter({ type, kind, parent }: Token): boolean {
  if (parent?.type === "char-class" || kind === "right-bracket") return false;
  return type === "meta"
    ? kind === "short-hand" || kind === "grapheme"
    : ["char-class", "text-escape", "unicode-property"].includes(type);
}

/** It takes no byte beyond ASCII, or each of them and as many as there are. */
function isSoundForBytes(part: Token, choices: Choices): boolean {
  const set = getMemberSet(part);
  if (!set || set.properties.length > 0 || set.ranges.some(([, last]) => last > 127)) return false;
  return !set.negated || !choices.countsCharacters(part);
}

/** Nothing can match between the bytes of a letter, unless an anchor or the edge of a word holds it. */
function canMatchWithin(alternative: Token, choices: Choices): boolean {
  const isHeld = alternative.children?.some(
    ({ type, kind }) => type === "meta" && (kind === "anchor" || kind === "word-boundary"),
  );
  return !isHeld && choices.canBeEmpty(alternative);
}
