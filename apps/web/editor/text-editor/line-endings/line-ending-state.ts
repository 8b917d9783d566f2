import { isolateHistory } from "@codemirror/commands";
import { Compartment, EditorState, type Extension, Facet, Transaction } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import {
  detectLineEnding,
  type LineEnding,
  type LineEndingMode,
} from "../../../page/formats/index.ts";

/** The line ending that an editor has now. */
export const lineEndingFacet = Facet.define<LineEnding, LineEnding>({
  combine: ([lineEnding = "LF"]) => lineEnding,
});

/** What the user wants an editor to do with line breaks. */
export const lineEndingModeFacet = Facet.define<LineEndingMode, LineEndingMode>({
  combine: ([mode = "auto"]) => mode,
});

/** Holds the line ending; editors that take no part in this do not have it. */
export const lineEndingCompartment = new Compartment();

/** The user event of an explicit change of the line ending. */
export const LINE_ENDING_EVENT = "input.lineEnding";

/**
 * What splits a text into the lines of an editor. It is always set, or the editor would split at
 * every kind of break and count each as one character, and no position of an engine would fit.
 * With CRLF each line keeps its "\r" as its last character.
 */
export function getLineSeparator(lineEnding: LineEnding): string {
  return lineEnding === "CR" ? "\r" : "\n";
}

/** What the compartment holds for a mode, and for "auto" a text with the line breaks to keep. */
export function lineEndingExtensions(mode: LineEndingMode, sampleText = ""): Extension {
  const lineEnding = mode === "auto" ? (detectLineEnding(sampleText) ?? "LF") : mode;
  return [
    lineEndingFacet.of(lineEnding),
    EditorState.lineSeparator.of(getLineSeparator(lineEnding)),
  ];
}

/** Writes the line breaks of a text that has just come in as the user wants them. */
export function applyLineEndingMode(view: EditorView): void {
  const mode = view.state.facet(lineEndingModeFacet);
  if (mode !== "auto") setLineEnding(view, mode, false);
}

/** Gives the whole text another line ending, as one step of the undo history. */
export function setLineEnding(view: EditorView, lineEnding: LineEnding, addToHistory = true): void {
  if (view.state.readOnly) return;
  view.dispatch({
    effects: lineEndingCompartment.reconfigure(lineEndingExtensions(lineEnding)),
    annotations: [isolateHistory.of("full"), Transaction.addToHistory.of(addToHistory)],
    userEvent: LINE_ENDING_EVENT,
  });
}
