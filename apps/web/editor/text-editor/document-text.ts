import { type EditorState, StateField, type Text, type Transaction } from "@codemirror/state";

/** The whole text with the line breaks that the editor has; joined once for all who read it. */
export const documentTextField = StateField.define<string>({
  create: joinText,
  update: (text, transaction) => (changesText(transaction) ? joinText(transaction.state) : text),
});

function changesText({ docChanged, startState, state }: Transaction): boolean {
  return docChanged || startState.lineBreak !== state.lineBreak;
}

/** The joined lines of parts of documents: a change leaves most parts of a long one as they are. */
const joinedParts = new WeakMap<Text, string>();

function joinText(state: EditorState): string {
  return state.lineBreak === "\n" ? joinLines(state.doc) : state.sliceDoc();
}

function joinLines(part: Text): string {
  const known = joinedParts.get(part);
  if (known !== undefined) return known;
  // By adding: the runtime copies the parts only when somebody reads the characters.
  const text = part.children
    ? part.children.map(joinLines).reduce((before, next) => `${before}\n${next}`)
    : [...part.iterLines()].join("\n");
  joinedParts.set(part, text);
  return text;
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
