import type { Text } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { type AppStore, getFlushedState, testStringChanged } from "../../../store/index.ts";
import { convertLineEndings } from "../../text-editor/index.ts";
import { FileLoadError, MAX_EDITOR_TEXT_LENGTH } from "../loading/file-load-error.ts";

function checkRoom(length: number, text: { length: number }): void {
  if (length + text.length > MAX_EDITOR_TEXT_LENGTH) throw new FileLoadError("text-too-large");
}

/** Puts a text behind that of an editor, as an edit of the user, and goes to where it ends. */
export function appendToEditor(view: EditorView, text: Text): void {
  const { length } = view.state.doc;
  checkRoom(length, text);
  view.dispatch({ changes: { from: length, insert: text }, userEvent: "input.drop" });
  // Line breaks may have been converted, so only now is known where the end is.
  const end = view.state.doc.length;
  view.dispatch({
    selection: { anchor: end },
    effects: EditorView.scrollIntoView(end, { x: "center", y: "center" }),
  });
}

/** Puts a text behind that of a test string that no editor shows, if it is still there. */
export function appendToTestString(store: AppStore, testStringKey: string, text: string): void {
  const { regexEditor, settings } = getFlushedState(store);
  const testString = regexEditor.testStrings.find(({ key }) => key === testStringKey);
  if (!testString) return;
  const { lineEnding } = settings;
  const added = lineEnding === "auto" ? text : convertLineEndings(text, lineEnding);
  const present = testString.value ?? "";
  checkRoom(present.length, added);
  store.dispatch(testStringChanged({ testStringKey, value: present + added }));
}
