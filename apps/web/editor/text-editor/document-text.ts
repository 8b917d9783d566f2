import { type EditorState, StateField, type Transaction } from "@codemirror/state";

/** The whole text with the line breaks that the editor has; joined once for all who read it. */
export const documentTextField = StateField.define<string>({
  create: (state) => state.sliceDoc(),
  update: (text, transaction) => (changesText(transaction) ? transaction.state.sliceDoc() : text),
});

function changesText({ docChanged, startState, state }: Transaction): boolean {
  return docChanged || startState.lineBreak !== state.lineBreak;
}

/** The whole text of an editor, in which positions of the editor are indexes. */
export function getDocumentText(state: EditorState): string {
  return state.field(documentTextField, false) ?? state.sliceDoc();
}

/** Tells a change of the text from one that put the same characters in its place. */
export function hasDocumentTextChanged(before: EditorState, after: EditorState): boolean {
  if (before.lineBreak === after.lineBreak) return !before.doc.eq(after.doc);
  return getDocumentText(before) !== getDocumentText(after);
}
