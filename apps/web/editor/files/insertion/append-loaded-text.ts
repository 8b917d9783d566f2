import type { Text } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { convertLineEndings, detectLineEnding } from "../../../page/index.ts";
import { type AppStore, getFlushedState, testStringChanged } from "../../../store/index.ts";
import { initialInputChanged } from "../../../store/pipeline/index.ts";
import { lineEndingFacet } from "../../text-editor/index.ts";
import { FileLoadError, MAX_EDITOR_TEXT_LENGTH } from "../loading/file-load-error.ts";

function checkRoom(length: number, text: { length: number }): void {
  if (length + text.length > MAX_EDITOR_TEXT_LENGTH) throw new FileLoadError("text-too-large");
}

/** The end of a line that has none: what is put behind it begins a line of its own. */
const getMissingBreak = (lastCharacter = "\n") => (/[\r\n]/.test(lastCharacter) ? "" : "\n");

/**
 * Puts a text behind that of an editor, as an edit of the user, and goes to where it ends. Gives the place
 * where it begins.
 */
export function appendToEditor(view: EditorView, text: Text): number {
  const { doc } = view.state;
  const { length } = doc;
  const missingBreak = getMissingBreak(doc.sliceString(length - 1) || undefined);
  const lineBreak = convertLineEndings(missingBreak, view.state.facet(lineEndingFacet));
  const end = view.state.toText(lineBreak);
  const added = end.append(text);
  checkRoom(length, added);
  view.dispatch({ changes: { from: length, insert: added }, userEvent: "input.drop" });
  // Line breaks may have been converted, so only now is known where the end is.
  const anchor = view.state.doc.length;
  view.dispatch({
    selection: { anchor },
    effects: EditorView.scrollIntoView(anchor, { x: "center", y: "center" }),
  });
  return length + end.length;
}

/**
 * Puts a text behind that of a test string that its editor shows no more, if it is still there; without a
 * key, behind the pipeline's input.
 */
export function appendToWorkspace(
  store: AppStore,
  testStringKey: string | null,
  text: string,
): void {
  const { regexEditor, textPipeline, settings } = getFlushedState(store);
  const testString = regexEditor.testStrings.find(({ key }) => key === testStringKey);
  if (testStringKey !== null && !testString) return;
  const present = testString ? (testString.value ?? "") : textPipeline.initialInput;
  const { lineEnding } = settings;
  const lineBreak = getMissingBreak(present.at(-1));
  const added =
    lineEnding === "auto"
      ? convertLineEndings(lineBreak, detectLineEnding(present) ?? "LF") + text
      : convertLineEndings(lineBreak + text, lineEnding);
  checkRoom(present.length, added);
  const value = present + added;
  store.dispatch(
    testStringKey === null
      ? initialInputChanged(value)
      : testStringChanged({ testStringKey, value }),
  );
}
