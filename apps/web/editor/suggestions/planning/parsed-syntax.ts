import {
  getLiteralPrefix,
  getOwningToken,
  getTokenAtOffset,
  isCompleteAndValid,
  type Token,
} from "@sievelab/regex-parser";
import { matchSyntax, type PathMatch, pickBestMatches } from "../templates/path-match.ts";
import {
  getInsertionContext,
  getPrimaryEnd,
  makeMatchRange,
  passesEntryChecks,
} from "./insertion-context.ts";
import type { SuggestionRequest } from "./suggestion-request.ts";
import type { SyntaxRegistry } from "./syntax-registry.ts";

/** What is written where the cursor stands, read as instances of templates. */
export interface ParsedSyntax {
  token: Token;
  /** The token is the one at the cursor, not one around it. */
  isAtCursor: boolean;
  isValid: boolean;
  matches: PathMatch[];
  /** The text can be read in more than one way. */
  hasShapeChoice: boolean;
}

/** What is known of the tokens around the cursor. */
export interface CursorReading {
  parsed: ParsedSyntax | undefined;
  /** The nearest unfinished token around the cursor, as something to finish. */
  enclosing: PathMatch[];
}

export function readTokensAtCursor(
  request: SuggestionRequest,
  cursorToken: Token | undefined,
  registry: SyntaxRegistry,
): CursorReading {
  const { position, trigger, parseResult } = request;
  const owner = getOwningToken(cursorToken);
  const isBehindOwner = isCompleteAndValid(owner) && owner && position >= getPrimaryEnd(owner);
  const seeksEnclosing = trigger === "explicit" && position === parseResult.source.length;
  let parsed = owner && readTokenAtCursor(request, owner, registry);
  let enclosing: PathMatch[] = [];
  for (let token = cursorToken; token; token = token.parent) {
    const isFirst = token === cursorToken;
    if (!parsed && !(isFirst && isBehindOwner)) parsed = readCompleteToken(request, token, owner);
    if (!isFirst && seeksEnclosing && enclosing.length === 0) {
      enclosing = readUnfinishedToken(request, token);
    }
    if (parsed && (!seeksEnclosing || enclosing.length > 0)) break;
  }
  return { parsed, enclosing };
}

/** Reads the token that the cursor stands in, or at the end of while it is unfinished. */
function readTokenAtCursor(
  request: SuggestionRequest,
  owner: Token,
  registry: SyntaxRegistry,
): ParsedSyntax | undefined {
  const { position } = request;
  const { start } = owner.position;
  const end = getPrimaryEnd(owner);
  const isInside = start < position && position < end;
  const isValid = isCompleteAndValid(owner);
  const { syntax } = owner;
  if (!syntax) return undefined;
  const isUnfinished =
    !isValid && position === end && owner.string.length > getLiteralPrefix(syntax).length;
  const context = getInsertionContext(request, start);
  if ((!isInside && !isUnfinished) || !context) return undefined;

  const range = makeMatchRange(request, start, getClosingToken(owner)?.position.end ?? end);
  const isReadable = (match: PathMatch) =>
    isValid ? match.isCompletePath : match.values.trailing === "";
  const own = pickBestMatches(matchSyntax(syntax, range).filter(isReadable));
  const otherForms = isInside ? (registry.entriesByType.get(owner.type) ?? []) : [];
  const other = otherForms
    .filter((entry) => {
      const prefix = getLiteralPrefix(entry.syntax);
      return (
        entry.syntax !== syntax &&
        entry.syntax.kind === owner.kind &&
        prefix.length >= position - start &&
        range.source.startsWith(prefix, start) &&
        passesEntryChecks(entry, context)
      );
    })
    .flatMap((entry) => matchSyntax(entry.syntax, range))
    .filter((match) => match.values.trailing === "" && (!isValid || match.isCompletePath));
  const matches = [...own, ...pickBestMatches(other)];
  if (matches.length === 0) return undefined;
  const hasShapeChoice = own.length > 1 || other.length > 0;
  return { token: owner, isAtCursor: true, isValid, matches, hasShapeChoice };
}

/** What closes a token, also when the token has an error and does not count as closed by it. */
function getClosingToken(token: Token): Token | undefined {
  if (token.type === "group") return token.closeGroup;
  return token.type === "char-class" ? token.closeClass : undefined;
}

function readCompleteToken(
  request: SuggestionRequest,
  token: Token,
  cursorOwner: Token | undefined,
): ParsedSyntax | undefined {
  const owner = getOwningToken(token);
  if (!owner.syntax || !isCompleteAndValid(owner)) return undefined;
  const { start } = owner.position;
  if (!getInsertionContext(request, start)) return undefined;
  const range = makeMatchRange(request, start, getPrimaryEnd(owner));
  const matches = pickBestMatches(matchSyntax(owner.syntax, range));
  if (!matches[0]?.isCompletePath) return undefined;
  return {
    token,
    isAtCursor: owner === cursorOwner,
    isValid: true,
    matches,
    hasShapeChoice: matches.length > 1,
  };
}

/** Reads a token that ends with the pattern although something of it is missing. */
function readUnfinishedToken(request: SuggestionRequest, token: Token): PathMatch[] {
  const { start } = token.position;
  if (!token.error || !token.syntax || !getInsertionContext(request, start)) return [];
  const range = makeMatchRange(request, start, request.position);
  const matches = matchSyntax(token.syntax, { ...range, reuseSuffix: false });
  const unfinished = matches.filter(({ isCompletePath }) => !isCompletePath);
  return dropBodyEndsOfClosedTokens(request, pickBestMatches(unfinished));
}

/** Leaves out the matches that would only close a token, where that is closed already. */
export function dropBodyEndsOfClosedTokens(
  { parseResult }: SuggestionRequest,
  matches: readonly PathMatch[],
): PathMatch[] {
  return matches.filter(({ location, from }) => {
    if (location.type !== "body" || !location.atEnd) return true;
    const token = getTokenAtOffset(parseResult.tokens, from).containingToken;
    return !token || !getClosingToken(token);
  });
}
