import {
  alternativesAllowed,
  type GroupToken,
  getOwningToken,
  getQuantifiability,
  getTokenAtOffset,
  getTokenContextAtOffset,
  getTokenHighlight,
  hasCaptureGroups,
  isClassOperand,
  isCompleteAndValid,
  passesPreflights,
  type StateView,
  type SyntaxTemplate,
  type Token,
} from "@sievelab/regex-parser";
import type { MatchRange } from "../templates/path-match.ts";
import type { SuggestionRequest } from "./suggestion-request.ts";
import type { SyntaxEntry } from "./syntax-registry.ts";

/** What a new token would meet at an offset. */
export interface InsertionContext {
  containingToken: Token | undefined;
  leftToken: Token | undefined;
  /** What starts at the cursor, where the new token ends. */
  rightToken: Token | undefined;
  state: StateView;
}

/** None where no token of its own can stand: in a quoted class string, before a condition. */
export function getInsertionContext(
  { parseResult, position }: SuggestionRequest,
  offset: number,
): InsertionContext | undefined {
  const { containingToken, previousToken, state } = getTokenContextAtOffset(parseResult, offset);
  const { qEscapeDepth, conditionDepth, prevLogical } = state.context;
  if (qEscapeDepth > 0 || conditionDepth > 0) return undefined;
  const opensAlternative =
    previousToken?.type === "alternator" &&
    previousToken.invisible &&
    previousToken.position.end === offset;
  const atCursor = getTokenAtOffset(parseResult.tokens, position).containingToken;
  return {
    containingToken,
    leftToken: opensAlternative ? previousToken : prevLogical,
    rightToken: atCursor?.position.start === position ? getOwningToken(atCursor) : undefined,
    state,
  };
}

/** A stretch of the pattern that may hold an instance of a form. */
export function makeMatchRange(
  { parseResult, position }: SuggestionRequest,
  start: number,
  end: number,
): MatchRange {
  return { source: parseResult.source, rangeStart: start, rangeEnd: end, cursor: position };
}

/** Whether the grammar accepts a form in a place. */
export function passesEntryChecks(
  { definition, syntax }: SyntaxEntry,
  context: InsertionContext,
): boolean {
  return passesPreflights(definition, syntax, context.state) && isSyntaxApplicable(syntax, context);
}

/** Whether a form makes sense between its neighbours. */
function isSyntaxApplicable(
  syntax: SyntaxTemplate,
  { leftToken, rightToken, state }: InsertionContext,
): boolean {
  const { type, kind } = syntax;
  if (rightToken?.type === "quantifier" && getQuantifiability(syntax, state) === false) {
    return false;
  }
  switch (type) {
    case "char-class":
      return kind !== "empty";
    case "text-insertion":
      return (kind !== "last-group" && kind !== "highest-group") || hasCaptureGroups(state);
    case "quantifier":
      return leftToken?.quantifiable === true && !leftToken.quantifier;
    case "char-class-modifier":
      return !leftToken?.error && isClassOperand(leftToken);
    case "alternator": {
      const group = findOpenGroup(leftToken);
      return !group || alternativesAllowed(group);
    }
    default:
      return type !== "error-token";
  }
}

function findOpenGroup(token: Token | undefined): GroupToken | undefined {
  for (let ancestor = token; ancestor; ancestor = ancestor.parent) {
    if (ancestor.type === "group" && !ancestor.isClosing) return ancestor;
  }
  return undefined;
}

/** Where a token and all that belongs to it ends: a group at its ")". */
export function getPrimaryEnd(token: Token): number {
  return getTokenHighlight(token).primary?.end ?? token.position.end;
}

/**
 * How the text from an offset to the cursor can become a new token: as it stands ("insertion"), by cutting a token in two
 * ("split"), or not at all, as it belongs to a finished token ("blocked").
 *
 * `token` stands at the offset; `isOwnForm` says that the new token would be of its form.
 */
export function getInsertionMode(
  request: SuggestionRequest,
  offset: number,
  token: Token | undefined,
  isOwnForm = false,
): "insertion" | "split" | "blocked" {
  const { position, parseResult } = request;
  const around = getTokenAtOffset(parseResult.tokens, position).containingToken;
  const isAroundValid = around?.string !== "" && isCompleteAndValid(around);
  const aroundStart = around && isAroundValid ? around.position.start : undefined;
  const isAroundOpen = aroundStart !== undefined && aroundStart < position;
  const isSplit = aroundStart !== undefined && splits(request, offset, aroundStart);
  if (offset === position) return isAroundOpen && !isSplit ? "blocked" : "insertion";
  if (token) {
    const { start, end } = token.position;
    const owner = getOwningToken(token);
    if (isOwnForm && isCompleteAndValid(owner) && getPrimaryEnd(owner) < position) return "blocked";
    if (!isCompleteAndValid(token)) {
      if (start < offset) return "blocked";
    } else if (token.string !== "" && !(isSplit && token === around)) {
      const isExactFit = start === offset && end === position;
      const isReplaceable = isExactFit && (isOwnForm || isPlainText(token));
      if (!isReplaceable && (start < offset || end > position || isExactFit)) return "blocked";
    }
  }
  if (isAroundOpen && !isSplit) return "blocked";
  return isSplit ? "split" : "insertion";
}

/** Whether a token that starts in front of the cursor may be cut in two for a new one. */
function splits(
  { position, trigger, insertedRange }: SuggestionRequest,
  offset: number,
  tokenStart: number,
): boolean {
  if (tokenStart > offset || (offset === position && tokenStart === offset)) return false;
  if (trigger === "explicit") return true;
  const isTyped =
    insertedRange !== null && insertedRange.from <= offset && insertedRange.to === position;
  return isTyped && tokenStart === offset;
}

export function isPlainText(token: Token): boolean {
  return token.type === "text" && (token.kind === "plain" || token.kind === undefined);
}
