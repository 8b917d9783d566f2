import { applyChange, type TextChange } from "../templates/insertion-probe.ts";
import { matchSyntax, type SlotSession } from "../templates/path-match.ts";
import { getSlotContinuations, type ReachableContinuation, type SlotExit } from "./slot-exits.ts";

/** What can be chosen while a slot is filled in. */
export type SlotChoice =
  | { type: "exit" }
  | { type: "continuation"; trigger: string }
  | { type: "value"; slotValue: string; keepOpen: boolean };

export type SlotAction =
  | { type: "next" }
  | { type: "completion"; choice: SlotChoice }
  /** Text typed in place of a stretch of the pattern. */
  | ({ type: "input" } & TextChange);

/** The pattern, the caret and the session after an action. */
export interface SlotStep {
  change: TextChange | undefined;
  caret: number;
  /** None when the last slot is left. */
  session: SlotSession | undefined;
}

/** An action in terms of the active slot: what it writes there, and where it goes from there. */
type SlotMove =
  | { type: "next" }
  | { type: "value" | "exit"; change: TextChange }
  | { type: "continuation"; change: TextChange; continuation: ReachableContinuation };

/** Carries out an action on the active slot; nothing when it does not concern the slot. */
export function takeSlotStep(
  session: SlotSession,
  text: string,
  action: SlotAction,
): SlotStep | undefined {
  const ways = getSlotContinuations(session, text);
  const move = ways && resolveAction(session, text, action, ways);
  if (!move) return undefined;
  const { activeIndex } = session;
  switch (move.type) {
    case "next":
      return finishStep(session, text, undefined, activeIndex + 1);
    case "value": {
      const { change } = move;
      return finishStep(session, text, change, activeIndex, change.from + change.text.length);
    }
    case "exit": {
      const change = leaveSlot(session, text, move.change, ways.exit);
      return finishStep(session, text, change, ways.exit.nextIndex);
    }
    case "continuation":
      return continueSlot(session, text, move.change, move.continuation);
  }
}

function resolveAction(
  { slots, activeIndex }: SlotSession,
  text: string,
  action: SlotAction,
  { continuations }: { continuations: readonly ReachableContinuation[] },
): SlotMove | undefined {
  if (action.type === "next") return action;
  const active = slots[activeIndex];
  if (!active) return undefined;
  const { from, to, slot } = active;

  if (action.type === "completion") {
    const { choice } = action;
    const unchanged = { from, to, text: text.slice(from, to) };
    if (choice.type === "exit") return { type: "exit", change: unchanged };
    if (choice.type === "value") {
      const change = { from, to, text: choice.slotValue };
      return { type: choice.keepOpen ? "value" : "exit", change };
    }
    const continuation = continuations.find(({ trigger }) => trigger === choice.trigger);
    return continuation && { type: "continuation", change: unchanged, continuation };
  }

  if (action.from < from || action.to !== to) return undefined;
  // A sign of two characters, such as ":]", is typed one by one: the first stands in the slot by now.
  const cutSign = (sign: string): TextChange | undefined => {
    const written = text.slice(from, action.from) + action.text;
    if (!sign || !written.endsWith(sign)) return undefined;
    const standing = Math.max(0, sign.length - action.text.length);
    return { from: action.from - standing, to, text: action.text.slice(0, -sign.length) };
  };
  for (const continuation of continuations) {
    const change = cutSign(continuation.trigger);
    if (change) return { type: "continuation", change, continuation };
  }
  const change = cutSign(slot.exit);
  return change && { type: "exit", change };
}

/** Writes what closes the slot, unless it is there already. */
function leaveSlot(
  { slots, activeIndex }: SlotSession,
  text: string,
  change: TextChange,
  { to, suffix, preserveFollowing, emptyFrom }: SlotExit,
): TextChange {
  const active = slots[activeIndex];
  const isEmptied = !change.text && change.from === active?.from && change.to === active.to;
  let present = suffix.length;
  while (!text.startsWith(suffix.slice(0, present), to)) present--;
  const isClosed = present === suffix.length;
  const following = preserveFollowing ? text.slice(change.to, to) : "";
  return {
    from: (isEmptied ? emptyFrom : undefined) ?? change.from,
    to: isClosed ? to : to + present,
    text: change.text + following + (isClosed ? "" : suffix),
  };
}

/** Goes on to an optional part, which is written when it is not there yet. */
function continueSlot(
  session: SlotSession,
  text: string,
  change: TextChange,
  { text: addition, target, existing }: ReachableContinuation,
): SlotStep {
  const { activeIndex, slots } = session;
  if (!existing) {
    const caret = change.from + change.text.length + (target?.offset ?? addition.length);
    const added = { ...change, text: change.text + addition };
    return finishStep(session, text, added, target ? activeIndex : slots.length, caret);
  }
  const { nextIndex, to } = existing;
  if (nextIndex !== undefined) return finishStep(session, text, change, nextIndex);
  return finishStep(session, text, change, slots.length, mapThroughChange(to, change, "forward"));
}

function finishStep(
  session: SlotSession,
  text: string,
  wanted: TextChange | undefined,
  nextIndex: number,
  givenCaret?: number,
): SlotStep {
  const change = wanted && text.slice(wanted.from, wanted.to) !== wanted.text ? wanted : undefined;
  const next = session.slots[nextIndex];
  const caret =
    givenCaret ??
    (next
      ? mapThroughChange(next.from, change, "backward")
      : mapThroughChange(session.cursor, change, "forward"));
  if (!next) return { change, caret, session: undefined };
  if (!change) return { change, caret, session: { ...session, activeIndex: nextIndex } };
  const newText = applyChange(text, change);
  return { change, caret, session: rederiveSlotSession(session, text, newText, caret) };
}

/** Where an offset lies after a change; at its ends and inside it, the side decides. */
function mapThroughChange(
  offset: number,
  change: TextChange | undefined,
  side: "backward" | "forward",
): number {
  if (!change) return offset;
  const { from, to, text } = change;
  const isForward = side === "forward";
  if (offset < from || (offset === from && !isForward)) return offset;
  if (offset > to || (offset === to && isForward)) return offset + text.length - (to - from);
  return isForward ? from + text.length : from;
}

/** Reads the slots anew after an edit; none when the text is no instance of the form any more. */
export function rederiveSlotSession(
  session: SlotSession,
  oldText: string,
  newText: string,
  caret: number,
): SlotSession | undefined {
  const oldEnd = Math.max(
    session.cursor,
    ...session.slots.map(({ to, suffix }) => to + suffix.length),
  );
  const [best] = matchSyntax(session.syntax, {
    source: newText,
    rangeStart: session.from,
    rangeEnd: Math.min(newText.length, oldEnd + newText.length - oldText.length),
    cursor: caret,
  })
    .filter((match) => match.session.slots.some(({ from, to }) => from <= caret && caret <= to))
    .sort((a, b) => b.score - a.score);
  return best?.exceedsRepeatLimit ? undefined : best?.session;
}
