import { history, historyField } from "@codemirror/commands";
import {
  Compartment,
  EditorState,
  type Extension,
  StateField,
  type Transaction,
} from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { remoteOnlyFilter } from "./text-filters.ts";

/** Holds what an editor needs to be edited, or to be read only. */
export const editingCompartment = new Compartment();

/**
 * The browser has one history for all fields of a page: in one that has nothing left to undo, it goes
 * on with what was typed into an editor, which may be out of sight.
 */
const refuseForeignUndo = EditorView.domEventHandlers({
  beforeinput(event, view) {
    if (view.hasFocus || !event.inputType.startsWith("history")) return false;
    event.preventDefault();
    return true;
  },
});

/** From this length on a replaced text counts, in UTF-16 code units; of shorter ones a hundred are no burden. */
const LONG_TEXT = 1_000_000;

/** How much of long texts the history holds at most, unless a single one is longer. */
const MAX_HELD = 100_000_000;

/** How many characters a change takes out of the text in one step of the history, if these are many. */
function countTakenOut(transaction: Transaction): number {
  // Undoing only moves what the history holds.
  if (transaction.isUserEvent("undo") || transaction.isUserEvent("redo")) return 0;
  let count = 0;
  transaction.changes.iterChangedRanges((from, to) => {
    count += to - from;
  });
  return count < LONG_TEXT ? 0 : count;
}

const heldLength = StateField.define<number>({
  create: () => 0,
  update: (length, transaction) => length + countTakenOut(transaction),
});

const emptyHistory = EditorState.create({ extensions: history() }).field(historyField);

/**
 * The history counts only its steps: a hundred long logs would stay in memory, each replaced by the next.
 * So it begins anew with the change that would be too much, which itself can still be undone.
 */
const forgetLongTexts = EditorState.transactionExtender.of((transaction) => {
  const held = transaction.startState.field(heldLength);
  const added = countTakenOut(transaction);
  if (held === 0 || added === 0 || held + added <= MAX_HELD) return null;
  return { effects: editingCompartment.reconfigure(editingExtension(false, emptyHistory)) };
});

/**
 * A text that only its owner changes has no undo history: there is nothing of the user's in it. Another
 * one goes on with the history it had, if that is given.
 */
export function editingExtension(isReadOnly: boolean, past?: unknown): Extension {
  if (isReadOnly) return [EditorState.readOnly.of(true), remoteOnlyFilter];
  return [
    refuseForeignUndo,
    forgetLongTexts,
    history(),
    heldLength,
    past === undefined ? [] : [historyField.init(() => past), heldLength.init(() => 0)],
  ];
}
