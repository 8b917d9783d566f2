import { history, historyField } from "@codemirror/commands";
import {
  type ChangeDesc,
  type ChangeSet,
  Compartment,
  EditorState,
  type Extension,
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

/** How many replaced characters can be brought back in all; the latest step can whatever its length. */
const MAX_REPLACED = 20_000_000;

function countReplaced(changes: ChangeDesc): number {
  let count = 0;
  changes.iterChangedRanges((from, to) => {
    count += to - from;
  });
  return count;
}

/** The history counts only its steps: a hundred long logs would stay in memory, each replaced by the next. */
const forgetLongTexts = EditorView.updateListener.of(({ changes, state }) => {
  if (countReplaced(changes) < MAX_REPLACED / 100) return;
  const { done } = state.field(historyField) as { done: { changes?: ChangeSet }[] };
  let count = 0;
  const lastForgotten = done.findLastIndex((step, index) => {
    if (step.changes) count += countReplaced(step.changes.invertedDesc);
    return count > MAX_REPLACED && index < done.length - 1;
  });
  done.splice(0, lastForgotten + 1);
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
    past === undefined ? [] : historyField.init(() => past),
  ];
}
