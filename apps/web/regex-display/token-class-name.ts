import type { Token, TokenType } from "@sievelab/regex-parser";

/** What the look of a token depends on, for those who keep no tokens, such as the explanation. */
export interface TokenSummary {
  type: TokenType;
  kind: string | null;
  error: boolean;
  /** Of a group: how many groups are around it. */
  groupDepth: number | null;
}

/** A summary with what the place of the token adds to its look. */
export interface TokenDescription extends TokenSummary {
  inCharacterClass: boolean;
  /** What a quantifier or one of its parts repeats, or the group whose alternatives are separated. */
  target: TokenSummary | null;
}

/** Whatever the look of a token can be told from. */
export type TokenLike = Token | TokenSummary | TokenDescription;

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

const classByTextKind: Record<string, string | undefined> = {
  "quoted-literals": "quote",
  "escaped-literal": "escaped_string",
  "surrogate-pair": "meta",
};

/**
 * The classes that colour a token, all defined in the pattern syntax's style sheet; none for text
 * that stands for itself.
 */
export function getTokenClassName(token: TokenLike, baseClass = "token"): string | undefined {
  const syntaxClass = getSyntaxClass(token);
  const inClass = isInCharacterClass(token);
  if (!syntaxClass && !inClass) return undefined;
  return [baseClass, syntaxClass, inClass && "inCharClass"].filter(Boolean).join(" ");
}

function getSyntaxClass(token: TokenLike): string | undefined {
  if (token.error) return "error";
  switch (token.type) {
    case "group":
      return `group-${Math.min(getGroupDepth(token), DEEPEST_GROUP_COLOR)}`;
    case "quantifier":
    case "quantifier-multiplier":
      return getGroupClass(getTarget(token)) ?? "quantifier";
    case "quantifier-modifier":
      // A lazy or possessive mark looks like its quantifier, also when that is wrong.
      return "modifiedToken" in token
        ? getSyntaxClass(token.modifiedToken)
        : (getGroupClass(getTarget(token)) ?? "quantifier");
    case "alternator":
      return (token.kind === "group" && getGroupClass(getTarget(token))) || "meta";
    case "text":
      return classByTextKind[token.kind ?? "plain"];
    default:
      return classByType[token.type];
  }
}

function getGroupClass(token: TokenLike | null | undefined): string | undefined {
  return token?.type === "group" ? getSyntaxClass(token) : undefined;
}

function getGroupDepth(token: TokenLike): number {
  return ("groupDepth" in token ? token.groupDepth : "depth" in token && token.depth) || 0;
}

function getTarget(token: TokenLike): TokenLike | null | undefined {
  if ("target" in token) return token.target;
  if ("quantifiedToken" in token) return token.quantifiedToken;
  if ("multipliedToken" in token) return token.multipliedToken;
  return "parent" in token ? token.parent : null;
}

function isInCharacterClass(token: TokenLike): boolean {
  if ("stateData" in token) return token.stateData.context.charClassDepth > 0;
  return "inCharacterClass" in token && token.inCharacterClass;
}
