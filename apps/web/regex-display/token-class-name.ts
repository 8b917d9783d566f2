/*
 * Chooses the class names that colour a token. An error outranks everything else; then the type
 * decides, by a table or, for groups and what belongs to them, by the depth of the group. Parts
 * such as a quantifier or an alternator follow the token they refer to, which is why these
 * functions call each other.
 */
import type { Token, TokenType } from "@sievelab/regex-parser";

const DEEPEST_GROUP_COLOR = 4;

const classByType: Partial<Record<TokenType, string>> = {
  "text-escape": "meta",
  callout: "meta",
  "case-modifier": "meta",
  "char-class-modifier": "meta",
  "character-range": "meta",
  "js-char-class-quote": "meta",
  meta: "meta",
  "posix-class": "meta",
  "posix-word-boundary": "meta",
  "text-insertion": "meta",
  "unicode-property": "meta",
  backreference: "backreference",
  subroutine: "subpattern_reference",
  "inline-modifier": "inline_modifiers",
  verb: "verb",
  "char-class": "charClass",
  comment: "comment",
  "error-token": "error",
};

/**
 * Plain text has no entry, so it stays without a class of its own.
 */
const classByTextKind: Record<string, string | undefined> = {
  "quoted-literals": "quote",
  "escaped-literal": "escaped_string",
  "surrogate-pair": "meta",
};

/**
 * The classes that colour a token, all defined in the pattern syntax's style sheet; none for text
 * that stands for itself.
 */
export function getTokenClassName(token: Token, baseClass = "token"): string | undefined {
  const syntaxClass = getSyntaxClass(token);
  // Text in a character class gets "token inCharClass" even when it has no syntax class.
  const isInClass = token.stateData.context.charClassDepth > 0;
  if (!syntaxClass && !isInClass) return undefined;
  return [baseClass, syntaxClass, isInClass && "inCharClass"].filter(Boolean).join(" ");
}

function getSyntaxClass(token: Token): string | undefined {
  if (token.error) return "error";
  switch (token.type) {
    case "group":
      return `group-${Math.min(token.depth ?? 0, DEEPEST_GROUP_COLOR)}`;
    case "quantifier":
      // In `(a)+?` the quantifier takes the colour of the group, so that ")+?" becomes one run; in
      // `b+?` it stays "quantifier".
      return getGroupClass(token.quantifiedToken) ?? "quantifier";
    // The parts of a quantifier look like the whole, also when that is wrong.
    case "quantifier-modifier":
      return getSyntaxClass(token.modifiedToken);
    case "quantifier-multiplier":
      return getSyntaxClass(token.multipliedToken);
    case "alternator":
      // An alternator outside all groups has no group to follow and falls back to "meta".
      return (token.kind === "group" && getGroupClass(token.parent)) || "meta";
    case "text":
      return classByTextKind[token.kind];
    default:
      return classByType[token.type];
  }
}

/**
 * Goes through `getSyntaxClass`, so a group with an error hands "error" on to its quantifier and
 * alternators.
 */
function getGroupClass(token: Token | undefined): string | undefined {
  return token?.type === "group" ? getSyntaxClass(token) : undefined;
}
