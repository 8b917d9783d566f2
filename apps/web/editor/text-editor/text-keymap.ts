import {
  deleteCharBackwardStrict,
  insertNewline,
  standardKeymap,
  transposeChars,
} from "@codemirror/commands";
import { EditorSelection } from "@codemirror/state";
import type { EditorView, KeyBinding } from "@codemirror/view";

function goToRowStart(view: EditorView, isExtending: boolean): boolean {
  const { main } = view.state.selection;
  const start = view.moveToLineBoundary(main, false);
  const selection = isExtending ? EditorSelection.range(main.anchor, start.head) : start;
  view.dispatch({
    selection: EditorSelection.create([selection]),
    scrollIntoView: true,
    userEvent: "select",
  });
  return true;
}

const home = {
  run: (view: EditorView) => goToRowStart(view, false),
  shift: (view: EditorView) => goToRowStart(view, true),
  preventDefault: true,
};

/*
 * The editor's own keys know indentation: Enter copies it and drops the blanks after the cursor,
 * Backspace takes several blanks at once, Home stops behind them. That helps with programs; here
 * every character counts as much as any other.
 */
const exactKeys: readonly KeyBinding[] = [
  { key: "Enter", run: insertNewline, shift: insertNewline },
  { key: "Backspace", run: deleteCharBackwardStrict, shift: deleteCharBackwardStrict },
  { key: "Home", ...home },
  { mac: "Cmd-ArrowLeft", ...home },
];

/** Moving, selecting, deleting and line breaks. */
export const textKeymap: readonly KeyBinding[] = [
  ...exactKeys,
  // Exchanging characters would tear a Windows line break apart.
  ...standardKeymap.filter(({ run }) => run !== transposeChars),
];
