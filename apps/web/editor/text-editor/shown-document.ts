import { historyField } from "@codemirror/commands";
import { type EditorSelection, type StateEffect, Text, Transaction } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { detectLineEnding, type LineEnding } from "../../page/formats/index.ts";
import { getDocumentText } from "./document-text.ts";
import { editingCompartment, editingExtension } from "./editing-mode.ts";
import {
  applyLineEndingMode,
  getLineSeparator,
  lineEndingCompartment,
  lineEndingExtensions,
  lineEndingFacet,
} from "./line-endings/line-ending-state.ts";

/** How an editor showed a document: where the cursor and the view were, and what can be undone. */
export interface ShownDocument {
  text: string;
  lineEnding: LineEnding;
  selection: EditorSelection;
  scrolling: StateEffect<unknown>;
  /** Undefined in an editor that cannot be edited. */
  history: unknown;
}

export function describeShownDocument(view: EditorView): ShownDocument {
  const { state } = view;
  return {
    text: getDocumentText(state),
    lineEnding: state.facet(lineEndingFacet),
    selection: state.selection,
    scrolling: view.scrollSnapshot(),
    history: state.field(historyField, false),
  };
}

/**
 * Puts another document into an editor, as it was shown before if its text is still the same. Neither
 * undoing nor the line ending leads from one document to another.
 */
export function showDocument(view: EditorView, text: string, before?: ShownDocument): void {
  const known = before?.text === text ? before : undefined;
  const lineEnding = known?.lineEnding ?? detectLineEnding(text) ?? "LF";
  const { readOnly } = view.state;
  view.dispatch({
    changes: {
      from: 0,
      to: view.state.doc.length,
      insert: Text.of(text.split(getLineSeparator(lineEnding))),
    },
    effects: [
      lineEndingCompartment.reconfigure(lineEndingExtensions(lineEnding)),
      // The history lives as long as its extension is there.
      editingCompartment.reconfigure([]),
    ],
    annotations: Transaction.remote.of(true),
    filter: false,
  });
  view.dispatch({
    selection: known?.selection ?? { anchor: 0 },
    effects: [
      editingCompartment.reconfigure(editingExtension(readOnly, known?.history)),
      known?.scrolling ?? EditorView.scrollIntoView(0, { x: "start", y: "start" }),
    ],
  });
  // What the user wants of line breaks may have changed since.
  applyLineEndingMode(view);
}
