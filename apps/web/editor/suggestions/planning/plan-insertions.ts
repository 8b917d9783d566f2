import {
  getOwningToken,
  getTokenAtOffset,
  isCompleteAndValid,
  type SyntaxTemplate,
  type Token,
  type TokenType,
} from "@sievelab/regex-parser";
import { buildInsertionPlan } from "../templates/insertion-plan.ts";
import { probeInsertion } from "../templates/insertion-probe.ts";
import { matchSyntax, type PathMatch, pickBestMatches } from "../templates/path-match.ts";
import {
  getInsertionContext,
  getInsertionMode,
  getPrimaryEnd,
  isPlainText,
  makeMatchRange,
  passesEntryChecks,
} from "./insertion-context.ts";
import {
  type CursorReading,
  dropBodyEndsOfClosedTokens,
  type ParsedSyntax,
} from "./parsed-syntax.ts";
import type { SuggestionRequest } from "./suggestion-request.ts";
import type { SyntaxEntry, SyntaxRegistry } from "./syntax-registry.ts";

/** Forms whose text is inserted in place of what stands between `from` and the cursor. */
export interface SyntaxInsertion {
  syntaxes: SyntaxTemplate[];
  from: number;
}

export interface PlannedInsertions {
  /** What is written already and can be finished or written anew. */
  restorations: PathMatch[];
  insertions: readonly SyntaxInsertion[];
}

/** What the token at or around the cursor allows. */
interface InsertionDecision {
  /** "prefix": what was typed last may be the beginning of a form. "cursor": only new forms. */
  insertion: "prefix" | "cursor" | "blocked";
  /** From here on, the text before the cursor may be an unfinished form. */
  fragmentFrom: number | undefined;
  restorations: PathMatch[];
}

export function planInsertions(
  request: SuggestionRequest,
  registry: SyntaxRegistry,
  { parsed, enclosing }: CursorReading,
): PlannedInsertions {
  const { position, trigger, parseResult } = request;
  const decision = decideInsertion(request, parsed);
  const { insertions, rejectedTypes } =
    decision.insertion === "prefix" ? findTypedForms(request, registry) : noTypedForms;
  const isTyped = insertions.length > 0;
  const { fragmentFrom } = decision;
  const fragments =
    fragmentFrom !== undefined && (!isTyped || position < parseResult.source.length)
      ? findFragmentRestorations(request, registry, fragmentFrom)
      : [];
  const added = isTyped ? fragments.filter(({ to }) => to > position) : fragments;
  if (isTyped && added.length === 0) return { restorations: decision.restorations, insertions };
  const restorations =
    added.length > 0 || trigger === "implicit"
      ? [...decision.restorations, ...added]
      : [...enclosing, ...decision.restorations];
  // Behind a form that is cut off nothing new can begin, but in the body of one it can.
  const isCutOff = added.some(
    ({ isCompletePath, location }) => !isCompletePath && location.type !== "body",
  );
  if (isCutOff || decision.insertion === "blocked" || trigger === "implicit") {
    return { restorations, insertions: [] };
  }
  const entries = registry.entries.filter(({ syntax }) => !rejectedTypes.has(syntax.type));
  const insertion = getInsertableSyntaxes(request, entries, position);
  return { restorations, insertions: insertion ? [insertion] : [] };
}

function decideInsertion(
  request: SuggestionRequest,
  parsed: ParsedSyntax | undefined,
): InsertionDecision {
  if (!parsed) return { insertion: "prefix", fragmentFrom: 0, restorations: [] };
  const { token, isAtCursor, matches } = parsed;
  return {
    insertion: getAllowedInsertion(request, parsed),
    fragmentFrom: isAtCursor ? undefined : token.position.end,
    restorations:
      request.trigger === "explicit"
        ? dropBodyEndsOfClosedTokens(request, matches).filter((match) => isWanted(match, parsed))
        : [],
  };
}

function getAllowedInsertion(
  { position }: SuggestionRequest,
  { token, isValid, matches }: ParsedSyntax,
): InsertionDecision["insertion"] {
  if (!isValid) {
    const isInside = token.position.start < position && position < getPrimaryEnd(token);
    return isInside ? "prefix" : "blocked";
  }
  // Nothing may stand before the verbs with which a pattern starts.
  if (isStartVerb(token) && matches.some(({ location }) => location.type === "start-boundary")) {
    return "blocked";
  }
  const startsHere = matches.some(
    ({ to, location }) => to === position || (location.type === "body" && location.atStart),
  );
  return startsHere ? "cursor" : "prefix";
}

function isStartVerb(token: Token): boolean {
  return token.type === "verb" && token.isStartVerb;
}

/** Whether it helps to write a token anew: always when it is faulty, else where it can be another one. */
function isWanted(
  { location, session }: PathMatch,
  { token, isValid, hasShapeChoice }: ParsedSyntax,
): boolean {
  if (!isValid || location.type === "literal") return true;
  if (location.type === "slot") return hasShapeChoice;
  const isAtEdge =
    location.type === "boundary" || (location.type === "start-boundary" && isStartVerb(token));
  return isAtEdge && session.slots.length > 0;
}

/** The forms that begin with what was typed last. */
interface TypedForms {
  insertions: readonly SyntaxInsertion[];
  /** What was typed begins forms of these types, and none of them fits here. */
  rejectedTypes: ReadonlySet<TokenType>;
}

const noTypedForms: TypedForms = { insertions: [], rejectedTypes: new Set() };

/**
 * Takes as much of the text before the cursor as begins a form. When that fits, its end may begin
 * another one: "[[:" is the beginning of a word boundary, and a POSIX class in a class.
 */
function findTypedForms(
  request: SuggestionRequest,
  { entriesByTypedPrefix, maximumPrefixLength }: SyntaxRegistry,
): TypedForms {
  const { position, parseResult } = request;
  const insertions: SyntaxInsertion[] = [];
  for (let length = Math.min(maximumPrefixLength, position); length > 0; length--) {
    const from = position - length;
    const entries = entriesByTypedPrefix.get(parseResult.source.slice(from, position));
    if (!entries) continue;
    const insertion = getInsertableSyntaxes(request, entries, from);
    if (insertion) insertions.push(insertion);
    else if (insertions.length > 0) break;
    else if (insertion === false) return noTypedForms;
    else return { insertions, rejectedTypes: new Set(entries.map(({ syntax }) => syntax.type)) };
  }
  return { ...noTypedForms, insertions };
}

/** The forms that can be inserted from an offset on: none fits, or false where nothing may stand. */
function getInsertableSyntaxes(
  request: SuggestionRequest,
  entries: readonly SyntaxEntry[],
  from: number,
): SyntaxInsertion | undefined | false {
  const context = getInsertionContext(request, from);
  if (!context || getInsertionMode(request, from, context.containingToken) === "blocked") {
    return false;
  }
  const syntaxes = entries
    .filter((entry) => passesEntryChecks(entry, context))
    .map(({ syntax }) => syntax);
  return syntaxes.length > 0 ? { syntaxes, from } : undefined;
}

/** A text before the cursor that begins like some forms and goes on behind their fixed beginning. */
interface Fragment {
  from: number;
  to: number;
  entries: readonly SyntaxEntry[];
  /** The text is a whole token already. */
  isWholeToken: boolean;
}

/** Reads the text before the cursor as a form that is not finished, such as "{2". */
function findFragmentRestorations(
  request: SuggestionRequest,
  registry: SyntaxRegistry,
  earliest: number,
): PathMatch[] {
  const { position, parseResult } = request;
  const fragment = findFragment(request, registry, earliest);
  const context = fragment && getInsertionContext(request, fragment.from);
  if (!context) return [];
  const { from, to, isWholeToken } = fragment;
  const entries = fragment.entries.filter((entry) => passesEntryChecks(entry, context));
  const matchUpTo = (end: number) =>
    entries
      .flatMap(({ syntax }) => matchSyntax(syntax, makeMatchRange(request, from, end)))
      .filter(({ values }) => values.trailing === "");

  let matches = matchUpTo(to);
  if (to > position) {
    // The text behind the cursor belongs to the form only if the parser takes it so.
    matches = matches.filter((match) => {
      const { text } = buildInsertionPlan(match.path, match.values).plan;
      const probe = probeInsertion(parseResult, match.syntax, { from, to: match.to, text });
      return probe.type === "exact" && probe.end >= from + text.length;
    });
    if (matches.length === 0) matches = matchUpTo(position);
  }
  const best = pickBestMatches(matches);
  return dropBodyEndsOfClosedTokens(
    request,
    isWholeToken ? best.filter(({ isCompletePath }) => !isCompletePath) : best,
  );
}

function findFragment(
  request: SuggestionRequest,
  registry: SyntaxRegistry,
  earliest: number,
): Fragment | undefined {
  const { position, trigger, parseResult } = request;
  const { containingToken, previousToken } = getTokenAtOffset(parseResult.tokens, position);
  // Who goes on typing has not said that the text behind the cursor shall be something else.
  const to = trigger === "explicit" ? endOfTextAt(position, containingToken) : position;
  for (
    let token = previousToken;
    token && token.position.start >= earliest;
    token = token.previousToken.physical
  ) {
    if (token.string === "") continue;
    const from = token.position.start;
    const isStructured = token.type !== "error-token" && !isPlainText(token);
    const isValid = isCompleteAndValid(token);
    if (isStructured && getPrimaryEnd(token) < to) return undefined;
    const found = findEntriesAtOffset(request, registry, from);
    const isOwnForm = found.some(({ syntax }) => syntax === token.syntax);
    if (isStructured && isValid && !isOwnForm) return undefined;
    const entries =
      isStructured && !isValid ? found.filter(({ syntax }) => isSameKind(syntax, token)) : found;
    if (entries.length === 0) {
      if (found.length > 0) return undefined;
      continue;
    }
    if (getInsertionMode(request, from, token, isOwnForm) === "insertion") {
      const isWholeToken = isValid && !!token.syntax && getPrimaryEnd(token) === position;
      return { from, to, entries, isWholeToken };
    }
  }
  return undefined;
}

/** Plain text that starts at the cursor may belong to what is typed before it. */
function endOfTextAt(position: number, token: Token | undefined): number {
  const isFree =
    token?.position.start === position && isPlainText(token) && getOwningToken(token) === token;
  return isFree ? token.position.end : position;
}

function isSameKind({ type, kind }: SyntaxTemplate, token: Token): boolean {
  return type === token.type && (token.kind === undefined || kind === token.kind);
}

/** The forms with the longest fixed beginning that stands at an offset before the cursor. */
function findEntriesAtOffset(
  { position, parseResult }: SuggestionRequest,
  { entriesByPrefix, maximumPrefixLength }: SyntaxRegistry,
  offset: number,
): readonly SyntaxEntry[] {
  for (let length = Math.min(maximumPrefixLength, position - offset); length > 0; length--) {
    const entries = entriesByPrefix.get(parseResult.source.slice(offset, offset + length));
    if (entries) return entries;
  }
  return [];
}
