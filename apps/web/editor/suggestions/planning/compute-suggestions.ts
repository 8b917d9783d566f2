/*
 * Decides what to suggest for one request: new syntax, the slots of the token at the cursor, or
 * nothing. It first looks up the token context and gives up in places where the grammar's forms do
 * not apply. The tokens at the cursor are then matched against the registry of the mode and
 * flavour, and a usable slot takes precedence over new forms. That same reading is passed on to
 * the insertion planner, so the pattern is matched only once here.
 */
import {
  getTokenContextAtOffset,
  getUnicodePropertyCompletion,
  getUnicodePropertyConfig,
  type ParseResult,
  type Token,
  type TokenContextAtOffset,
} from "@sievelab/regex-parser";
import type { SlotSession } from "../templates/path-match.ts";
import { getSlotForms } from "../templates/slot-values.ts";
import { type ParsedSyntax, readTokensAtCursor } from "./parsed-syntax.ts";
import { planInsertions } from "./plan-insertions.ts";
import type { SuggestionRequest } from "./suggestion-request.ts";
import { buildSyntaxOptions, type SyntaxOption } from "./syntax-options.ts";
import { getSyntaxRegistry } from "./syntax-registry.ts";

export type SuggestionResult =
  | { type: "syntax"; options: SyntaxOption[] }
  /** The cursor stands in a part of a token that can be filled in. */
  | { type: "slot"; session: SlotSession };

/** Says what may come next at the cursor; nothing where no suggestion would help. */
export function computeSuggestions(request: SuggestionRequest): SuggestionResult | undefined {
  const { position, parseResult } = request;
  // The end of the source is a valid position; one beyond it, or -1, gets no answer.
  if (position < 0 || position > parseResult.source.length) return undefined;
  const context = getTokenContextAtOffset(parseResult, position);
  const { containingToken, previousToken } = context;
  // A token that ends exactly at the cursor counts too: in "a*¦" nothing contains the cursor, but
  // the "*" touches it.
  const cursorToken =
    containingToken ?? (previousToken?.position.end === position ? previousToken : undefined);
  if (isBlocked(request, context, cursorToken)) return undefined;

  const { mode, flavor } = parseResult.state.env;
  const registry = getSyntaxRegistry(mode, flavor);
  const reading = readTokensAtCursor(request, cursorToken, registry);
  const session = reading.parsed && findSlotSession(request, reading.parsed);
  if (session) return { type: "slot", session };
  const options = buildSyntaxOptions(request, planInsertions(request, registry, reading));
  return options.length > 0 ? { type: "syntax", options } : undefined;
}

/** Whether the cursor stands where text is free or other rules hold than the grammar's. */
function isBlocked(
  { position, trigger }: SuggestionRequest,
  { containingToken, previousToken, state }: TokenContextAtOffset,
  cursorToken: Token | undefined,
): boolean {
  if (containingToken?.type === "comment") return true;
  // Behind a closed comment such as "(?#a)" suggestions work again, but a line comment or a faulty
  // one still counts when the cursor is at its end.
  if (cursorToken?.type === "comment" && (cursorToken.kind === "line" || cursorToken.error)) {
    return true;
  }
  const isQuoted =
    cursorToken?.type === "text" &&
    (cursorToken.kind === "quoted-literals" || cursorToken.kind === "decomposed-quoted-literal");
  if (trigger === "implicit" && isQuoted) return true;

  if (containingToken?.type === "group" && containingToken.conditionPosition) {
    const { start, end } = containingToken.conditionPosition;
    // The end is exclusive, so this check no longer blocks a cursor standing right at it.
    if (start <= position && position < end) return true;
  }
  const { qEscapeDepth, conditionDepth } = state.context;
  // The parser state covers what the tokens above did not. A condition whose conditional group has
  // an error is let through, so that it can still be completed.
  return (
    qEscapeDepth > 0 ||
    (conditionDepth > 0 && !isInFaultyCondition(containingToken ?? previousToken))
  );
}

/**
 * Starts with the token itself and stops at the nearest conditional group, so an error in one
 * further out has no effect. Without such a group the answer is false.
 */
function isInFaultyCondition(token: Token | undefined): boolean {
  for (let ancestor = token; ancestor; ancestor = ancestor.parent) {
    if (ancestor.type === "group" && ancestor.kind === "conditional") return !!ancestor.error;
  }
  return false;
}

/** The slots of the token at the cursor, when the user wants to go on in one of them. */
function findSlotSession(
  { trigger, parseResult }: SuggestionRequest,
  { matches, isValid, hasShapeChoice }: ParsedSyntax,
): SlotSession | undefined {
  const [match] = matches;
  // Slots are offered only when the reading is unambiguous: several matches or an open choice of
  // shape leave it to the syntax options.
  if (!match || matches.length > 1 || hasShapeChoice) return undefined;
  const { session, location } = match;
  const active = session.slots[session.activeIndex];
  if (!active) return undefined;
  const hasExit = location.type === "slot" && location.hasExit;
  // On explicit request a slot with an exit opens if the token is valid, as in "a{2¦,5}", or if
  // the slot can repeat.
  if (trigger === "explicit" && hasExit && (isValid || active.slot.repeat)) return session;
  // What remains, typing included, opens a slot only for the value of a Unicode property, and in a
  // valid token only where the slot has an exit.
  return isInPropertyValue(parseResult, session) && (!isValid || hasExit) ? session : undefined;
}

/** Whether a property's key and delimiter are written and its value is wanted. */
function isInPropertyValue({ source: pattern, state }: ParseResult, session: SlotSession): boolean {
  const active = session.slots[session.activeIndex];
  if (!active) return false;
  const text = pattern.slice(active.from, active.to);
  // A slot may accept several forms; one that is a property in its value phase is enough.
  return getSlotForms(active.slot, text).some(
    ({ source, value }) =>
      source?.type === "unicode-property" &&
      getUnicodePropertyCompletion(value, getUnicodePropertyConfig(state), source.bodyNegation)
        .isValuePhase,
  );
}
