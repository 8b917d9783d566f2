import { history, historyField } from "@codemirror/commands";
import { Compartment, EditorState, type Extension } from "@codemirror/state";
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

/**
 * A text that only its owner changes has no undo history: there is nothing of the user's in it. Another
 * one goes on with the history it had, if that is given.
 */
export function editingExtension(isReadOnly: boolean, past?: unknown): Extension {
  if (isReadOnly) return [EditorState.readOnly.of(true), remoteOnlyFilter];
  return [refuseForeignUndo, history(), past === undefined ? [] : historyField.init(() => past)];
}
