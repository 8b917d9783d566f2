import { deleteToLineEnd, splitLine } from "@codemirror/commands";
import { EditorState } from "@codemirror/state";
import { type Command, EditorView, runScopeHandlers } from "@codemirror/view";
import { getDocumentText } from "../document-text.ts";
import { createEditorExtensions } from "../editor-extensions.ts";
import { lineEndingFacet } from "./line-ending-state.ts";

const start = "one two\n\n  three\n\nfour five six\nend";
const toWindows = (text: string) => text.replaceAll("\n", "\r\n");

function openEditor(text: string): EditorView {
  const options = {
    readOnly: false,
    wrapLines: false,
    showLineNumbers: false,
    lineEndingMode: "auto",
    enableInsertTab: true,
    onPaste: () => false,
    visualizeWhitespace: true,
    singleLine: false,
  } as const;
  return new EditorView({
    parent: document.body,
    state: EditorState.create({ doc: text, extensions: createEditorExtensions(options, text) }),
  });
}

/** Presses a key as "Ctrl+Shift+End" names it. */
function press(keys: string): Command {
  const held = keys.split("+");
  const key = held.pop() ?? "";
  // The editor takes letters with Alt by the place of their key.
  const keyCode = key.length === 1 ? key.toUpperCase().charCodeAt(0) : 0;
  const event = {
    key,
    keyCode,
    ctrlKey: held.includes("Ctrl"),
    altKey: held.includes("Alt"),
    shiftKey: held.includes("Shift"),
  };
  return (view) => runScopeHandlers(view, new KeyboardEvent("keydown", event), "editor");
}

/** Where the history puts the cursor depends on more than the text, so it gets a place of its own. */
function pressAndGoToStart(keys: string): Command {
  return (view) => {
    press(keys)(view);
    if (/\r[‹›]+\n/.test(describe(view))) throw new Error("The cursor is inside a line break");
    view.dispatch({ selection: { anchor: 0 } });
    return true;
  };
}

function insert(text: string, userEvent: string): Command {
  return (view) => {
    const { state } = view;
    // A text from elsewhere has the line breaks of this one.
    const lines = state.facet(lineEndingFacet) === "CRLF" ? toWindows(text) : text;
    view.dispatch(state.replaceSelection(state.toText(lines)), { userEvent });
    return true;
  };
}

/** Puts the cursor at the end of its line as the editor knows it, where a click may put it. */
const clickLineEnd: Command = (view) => {
  const { head, empty } = view.state.selection.main;
  const { to } = view.state.doc.lineAt(head);
  if (!empty || head !== to) view.dispatch({ selection: { anchor: to }, userEvent: "select" });
  return true;
};

const actions: Record<string, Command> = {
  type: insert("x", "input.type"),
  paste: insert("p\nq", "input.paste"),
  drop: (view) => {
    const { to } = view.state.doc.line(1);
    const insert = "dropped";
    view.dispatch({
      changes: { from: to, insert },
      selection: { anchor: to, head: to + insert.length },
      userEvent: "input.drop",
    });
    return true;
  },
  clickLineEnd,
  undo: pressAndGoToStart("Ctrl+z"),
  redo: pressAndGoToStart("Ctrl+y"),
  deleteToLineEnd,
  splitLine,
  ...Object.fromEntries(
    [
      ...["ArrowLeft", "ArrowRight", "ArrowUp", "ArrowDown", "Home", "End"],
      ...["Shift+ArrowLeft", "Shift+ArrowRight", "Shift+ArrowUp", "Shift+ArrowDown"],
      ...["Shift+Home", "Shift+End", "Ctrl+ArrowLeft", "Ctrl+ArrowRight", "Ctrl+End"],
      ...["Enter", "Backspace", "Delete", "Ctrl+Backspace", "Ctrl+Delete", "Tab"],
      ...["Alt+ArrowUp", "Alt+ArrowDown", "Alt+Shift+ArrowUp", "Alt+Shift+ArrowDown"],
      ...["Alt+l", "Alt+Shift+K"],
    ].map((keys) => [keys, press(keys)]),
  ),
};

/** The text with its selection in it, and with one kind of line breaks. */
function describe({ state }: EditorView): string {
  const { anchor, head } = state.selection.main;
  const text = getDocumentText(state);
  const marks = [
    { pos: anchor, sign: "‹" },
    { pos: head, sign: "›" },
  ].sort((a, b) => b.pos - a.pos);
  return marks.reduce(
    (marked, { pos, sign }) => marked.slice(0, pos) + sign + marked.slice(pos),
    text,
  );
}

/**
 * Does the same things at random in a text with Unix and in one with Windows line breaks. Gives the
 * first step after which the two differ in more than their line breaks, or null.
 */
export function compareWithUnixLineBreaks(seed: number, steps: number) {
  // With time between them, no two edits become one step of the undo history.
  let time = 0;
  Date.now = () => time;
  const unix = openEditor(start);
  const windows = openEditor(toWindows(start));
  const names = Object.keys(actions);
  const done: string[] = [];
  let random = seed;
  for (let step = 0; step < steps; step++) {
    random = (random * 48271) % 2147483647;
    const name = names[random % names.length]!;
    done.push(name);
    time += 10_000;
    for (const view of [unix, windows]) actions[name]!(view);
    const expected = toWindows(describe(unix));
    const found = describe(windows);
    if (found !== expected) return { done: done.slice(-8), expected, found };
  }
  unix.destroy();
  windows.destroy();
  return null;
}
