import { StateEffect, StateField, type Transaction } from "@codemirror/state";
import { getOwningToken, getTokenAtOffset } from "@sievelab/regex-parser";
import { getParseResult } from "../../pattern/index.ts";
import { getDocumentText } from "../../text-editor/index.ts";
import { getPrimaryEnd } from "../planning/insertion-context.ts";
import type { SlotSession } from "../templates/path-match.ts";
import { rederiveSlotSession } from "./slot-steps.ts";

/** Starts leading through the slots of a token, or ends it with null. */
export const setSlotSession = StateEffect.define<SlotSession | null>();

/** The token whose slots are being filled in. It follows what is typed into the active slot. */
export const slotSessionField = StateField.define<SlotSession | null>({
  create: () => null,
  update(current, transaction) {
    const session = followTransaction(current, transaction);
    return session && isInActiveSlot(session, transaction) ? session : null;
  },
});

function followTransaction(
  session: SlotSession | null,
  transaction: Transaction,
): SlotSession | null {
  const effect = transaction.effects.findLast((each) => each.is(setSlotSession));
  if (effect?.is(setSlotSession)) return effect.value;
  if (!session || !transaction.docChanged) return session;
  const active = session.slots[session.activeIndex];
  if (!active) return null;
  let leavesSlot = false;
  transaction.changes.iterChangedRanges((from, to) => {
    leavesSlot ||= from < active.from || to > active.to;
  });
  if (leavesSlot) return null;
  const { startState, state } = transaction;
  return (
    rederiveSlotSession(
      session,
      getDocumentText(startState),
      getDocumentText(state),
      state.selection.main.head,
    ) ?? null
  );
}

/** Whether the selection lies in the active slot and the parser takes the slot for a part of the token. */
function isInActiveSlot({ syntax, slots, activeIndex }: SlotSession, { state }: Transaction) {
  const active = slots[activeIndex];
  const { from, to } = state.selection.main;
  if (!active || from < active.from || to > active.to) return false;
  const { tokens } = getParseResult(state);
  const token = getOwningToken(getTokenAtOffset(tokens, active.from).containingToken);
  if (token?.syntax !== syntax) return true;
  return token.position.start <= active.from && active.to <= getPrimaryEnd(token);
}
