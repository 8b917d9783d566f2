import { historyField } from "@codemirror/commands";
import type { EditorSelection, StateEffect } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { getDocumentText } from "./document-text.ts";
import { editingCompartment } from "./editing-mode.ts";
import { replaceEditorText } from "./replace-editor-text.ts";

/** How an editor showed a document: where the cursor and the view were, and what can be undone. */
export interface ShownDocument {
  text: string;
  selection: EditorSelection;
  scrolling: StateEffect<unknown>;
  /** Undefined in an editor that cannot be edited. */
  history: unknown;
}

export function describeShownDocument(view: EditorView): ShownDocument {
  const { state } = view;
  return {
    text: getDocumentText(state),
    selection: state.selection,
    scrolling: view.scrollSnapshot(),
    history: state.field(historyField, false),
  };
}

/**
 * Puts another document into an editor, as it was shown before if its text is still the same. Undoing
 * never leads from one document to another.
 */
export function showDocument(view: EditorView, text: string, before?: ShownDocument): void {
  const known = before?.text === text ? before : undefined;
  replaceEditorText(view, text);
  replaceHistory(view, known?.history);
  view.dispatch({
    selection: known?.selection ?? { anchor: 0 },
    effects: known?.scrolling ?? EditorView.scrollIntoView(0, { x: "start", y: "start" }),
  });
}

/** The history lives as long as its extension is there, so it is taken out and put back. */
function replaceHistory(view: EditorView, history: unknown): void {
  const editing = editingCompartment.get(view.state);
  if (!editing) return;
  const restored = history === undefined ? [] : historyField.init(() => history);
  view.dispatch({ effects: editingCompartment.reconfigure([]) });
  view.dispatch({ effects: editingCompartment.reconfigure([restored, editing]) });
}
