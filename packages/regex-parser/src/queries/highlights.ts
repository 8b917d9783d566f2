import type { Span, Token } from "../frame/tokens.ts";

/** What lights up for a token. */
export interface TokenHighlight {
  /** What the token itself covers. */
  primary: Span | undefined;
  /** What it is about: the referenced group, the repeated token, the class around it, the alternative. */
  secondary?: Span;
}

/** The token that stands for a token: a range for its ends, an opener for its closer. */
export function getOwningToken(token: Token): Token;
export function getOwningToken(token: Token | undefined): Token | undefined;
export function getOwningToken(token: Token | undefined): Token | undefined {
  let owner = token;
  for (let next = owner; next; next = getDirectOwner(next)) owner = next;
  return owner;
}

function getDirectOwner(token: Token): Token | undefined {
  if (token.error) return undefined;
  switch (token.type) {
    case "text":
    case "text-escape":
      return token.partOfRange ? token.rangeToken : undefined;
    case "char-class":
      return token.openClass;
    case "group":
      return token.isClosing ? token.openGroup : undefined;
    case "js-char-class-quote":
      return token.openQEscape;
    case "quantifier-modifier":
      return token.modifiedToken;
    default:
      return undefined;
  }
}

/** The extents to light up for a token. */
export function getTokenHighlight(token: Token): TokenHighlight {
  const owner = getOwningToken(token);
  const { position } = owner;
  if (owner.type === "character-range") {
    return { primary: spanOf(owner.leftToken ?? owner, owner.rightToken ?? owner) };
  }
  if (owner.type === "backreference" || owner.type === "subroutine") {
    return { primary: position, secondary: primaryOf(owner.referencedToken) };
  }
  if (owner.error) return { primary: position };
  switch (owner.type) {
    case "quantifier-multiplier":
      return {
        primary: position,
        secondary: { start: owner.multipliedToken.position.start, end: position.start },
      };
    case "quantifier":
      return {
        primary: spanOf(owner, owner.modifierToken ?? owner),
        secondary: getRepeatedSpan(owner.quantifiedToken),
      };
    case "char-class-modifier":
      return { primary: position, secondary: primaryOf(owner.parent) };
    case "char-class":
      return { primary: spanOf(owner, owner.closeClass ?? owner) };
    case "group":
      return { primary: spanOf(owner, owner.closeGroup ?? owner) };
    case "js-char-class-quote":
      return { primary: spanOf(owner, owner.closeQEscape ?? owner) };
    case "alternator": {
      const first = primaryOf(owner.children[0]);
      const last = primaryOf(owner.children.at(-1));
      if (!first || !last) return { primary: position };
      return {
        primary: owner.invisible ? undefined : position,
        secondary: { start: first.start, end: last.end },
      };
    }
    default:
      return { primary: position };
  }
}

/** The extents to light up for a token and, for a reference, the parentheses of the group that it names. */
export function getReferenceHighlights(token: Token): TokenHighlight[] {
  const owner = getOwningToken(token);
  const highlight = getTokenHighlight(owner);
  if (owner.type !== "backreference" && owner.type !== "subroutine") return [highlight];
  const group = owner.referencedToken;
  if (!group) return [highlight];
  const parentheses = group.closeGroup ? [group, group.closeGroup] : [group];
  return [
    { primary: highlight.primary },
    ...parentheses.map(({ position }) => ({ primary: undefined, secondary: position })),
  ];
}

function spanOf(first: Token, last: Token): Span {
  return { start: first.position.start, end: last.position.end };
}

function primaryOf(token: Token | undefined): Span | undefined {
  return token && getTokenHighlight(token).primary;
}

/** What a quantifier repeats: of a quoted literal only the last character, before the "\E". */
function getRepeatedSpan(token: Token | undefined): Span | undefined {
  if (token?.type !== "text" || !token.lastCharacter) return primaryOf(token);
  const end = token.position.end - "\\E".length;
  return { start: end - token.lastCharacter.length, end };
}
