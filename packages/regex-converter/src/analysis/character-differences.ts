/* How characters match differently in two engines that both read them. */

import type { StateView, Token, TokenOf } from "@sievelab/regex-parser";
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
import type { EnginePair } from "./engine-pair.ts";
import { findLookbehind } from "./token-places.ts";
import { readsWholeCharacters, tellsHalves } from "./wide-characters.ts";

/** Letters, digits and punctuation: few of those in use are beyond U+FFFF. */
const commonCategories = /^(?:l[lu]?|nd?|p)$/;

export function propertyDiffers(
  token: TokenOf<"unicode-property">,
  { differs, choices, target }: EnginePair,
): boolean {
  const name = canonicalName(token);
  return (
    (asksForCase(token) && (token.negated || name === "lt" || differs("keepsCaseOfProperties"))) ||
    (differs("knowsOldUnicode") && /^(?:common|zyyy)$/.test(name)) ||
    (differs("knowsAssignedOnly") && name === "c") ||
    (readsHalves(token, target) &&
      ((differs("missesWideMembers") && !commonCategories.test(name)) ||
        tellsHalves(token, choices)))
  );
}

/** Also of the dot and shorthands. */
export function classDiffers(
  token: TokenOf<"char-class" | "meta">,
  { differs, choices, target }: EnginePair,
): boolean {
  if (token.kind === "grapheme" && differs("knowsOldUnicode")) return true;
  return readsHalves(token, target) && tellsHalves(token, choices);
}

export function rangeDiffers(
  token: TokenOf<"character-range">,
  { differs, target }: EnginePair,
): boolean {
  // The tools that read POSIX patterns take the ends of ranges as they are.
  const foldsEndsOtherwise = hasTools(target.env.flavor) || differs("foldsEndsOfRanges");
  return (
    token.stateData.flags.current.includes("i") &&
    (holdsManyForms(token) ||
      (foldsEndsOtherwise && changesWhenFolded(token)) ||
      losesRestriction(token, target))
  );
}

export function textDiffers(token: Token, index: number, pair: EnginePair): boolean {
  return (getLiteralCodePoint(token) ?? 0) > 127
    ? wideLetterDiffers(token, index, pair)
    : losesRestriction(token, pair.target) ||
        (pair.differs("joinsAmpersands") && isSplitOperator(pair.tokens, index));
}

function wideLetterDiffers(
  token: Token,
  index: number,
  { tokens, target, differs }: EnginePair,
): boolean {
  const isBeyond = (getLiteralCodePoint(token) ?? 0) > 0xffff;
  const ignoresCase = ignoresWideCase(token);
  return (
    (ignoresCase &&
      (foldsAllLetters(token.stateData) !== foldsAllLetters(target) ||
        hasOddCase(token) ||
        (differs("knowsTwoCases") && hasManyForms(token)))) ||
    (isBeyond && differs("countsHalvesBehind") && findLookbehind(token) !== undefined) ||
    (readsHalves(token, target) && (isLoneHalf(tokens, index) || (isBeyond && ignoresCase)))
  );
}

/** Whether one of the engines takes a character beyond U+FFFF for two halves. */
function readsHalves({ stateData }: Token, target: StateView): boolean {
  return readsWholeCharacters(stateData) !== readsWholeCharacters(target);
}

/** Whether a letter of ASCII has another case beyond it for the target alone. */
function losesRestriction(token: Token, target: StateView): boolean {
  return foldsAllLetters(target) && restrictsCase(token.stateData) && hasCaseBeyond(token);
}

function isLoneHalf(tokens: readonly Token[], index: number): boolean {
  return (
    isSurrogate(getLiteralCodePoint(tokens[index])) &&
    [tokens.slice(index - 1, index + 1), tokens.slice(index, index + 2)].every((pair) =>
      isSurrogate(getCharacter(pair) ?? 0xd800),
    )
  );
}

function isSurrogate(codePoint: number | undefined): boolean {
  return codePoint !== undefined && codePoint >= 0xd800 && codePoint <= 0xdfff;
}

/** Whether a class holds two ampersands with nothing but ignored blanks between them. */
function isSplitOperator(tokens: readonly Token[], index: number): boolean {
  const isAmpersand = (token: Token | undefined) =>
    token?.string === "&" && token.parent?.type === "char-class";
  if (!isAmpersand(tokens[index]) || !tokens[index + 1]?.ignoreToken) return false;
  return isAmpersand(tokens.slice(index + 1).find(({ ignoreToken }) => !ignoreToken));
}

/** Whether a property tells the case of letters although case is ignored. */
function asksForCase(token: TokenOf<"unicode-property">): boolean {
  const isCase = token.kind === "category" && /^l[ltu]$/.test(canonicalName(token));
  return isCase && token.stateData.flags.current.includes("i");
}
