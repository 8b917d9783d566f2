/*
 * Checks how line breaks are converted, detected and undone, on bare editor states without a DOM.
 * Each helper of the test editor builds a transaction, lets the filter under test extend it, and
 * keeps the resulting state, so calls can be chained. The expectations then compare the text and
 * the line ending together, since one can be right while the other is not.
 */
import { history, insertNewline, redo, undo } from "@codemirror/commands";
import { Compartment, EditorState, Transaction, type TransactionSpec } from "@codemirror/state";
import { expect, test } from "vitest";
import type { LineEnding, LineEndingMode } from "../../../page/formats/index.ts";
import { lineEndingHandling } from "./line-ending-filter.ts";
import {
  LINE_ENDING_EVENT,
  lineEndingCompartment,
  lineEndingExtensions,
  lineEndingFacet,
} from "./line-ending-state.ts";

/**
 * Holds the handling of the mode, apart from the line ending itself, so that a test can change the
 * setting alone.
 */
const mode = new Compartment();

/** An editor without a view. */
class TestEditor {
  state: EditorState;

  constructor(lineEndingMode: LineEndingMode, text: string) {
    this.state = EditorState.create({
      doc: text,
      selection: { anchor: text.length },
      extensions: [
        lineEndingCompartment.of(lineEndingExtensions(lineEndingMode, text)),
        mode.of(lineEndingHandling(lineEndingMode)),
        history(),
      ],
    });
  }

  /**
   * An arrow function because the commands of CodeMirror take state and dispatch out of the object
   * they get; a plain method would lose its "this" there.
   */
  dispatch = (transaction: Transaction) => {
    this.state = transaction.state;
  };

  update(spec: TransactionSpec) {
    this.dispatch(this.state.update(spec));
    return this;
  }

  paste(text: string) {
    // toText splits only at the separator of the state, so under "\n" a pasted "\r" stays in the
    // text for the filter to see. The user event keeps this from counting as typing.
    return this.update({
      ...this.state.replaceSelection(this.state.toText(text)),
      userEvent: "input.paste",
    });
  }

  /**
   * Stands for a text that comes from outside the editor. Because the change covers the whole
   * document, the mode "auto" detects the line ending anew.
   */
  replaceAll(text: string) {
    const changes = { from: 0, to: this.state.doc.length, insert: text };
    return this.update({ changes, annotations: Transaction.remote.of(true) });
  }

  setMode(next: LineEndingMode) {
    return this.update({ effects: mode.reconfigure(lineEndingHandling(next)) });
  }

  setLineEnding(lineEnding: LineEnding) {
    return this.update({
      effects: lineEndingCompartment.reconfigure(lineEndingExtensions(lineEnding)),
      userEvent: LINE_ENDING_EVENT,
    });
  }

  /**
   * The command inserts the state's separator as an "input" event. In a CRLF text that is a bare
   * "\n", which the filter completes to "\r\n".
   */
  pressEnter() {
    insertNewline(this);
    return this;
  }

  undo() {
    undo(this);
    return this;
  }

  redo() {
    redo(this);
    return this;
  }

  /**
   * sliceDoc joins the lines with the current separator, so a CR text reads back with "\r".
   */
  read() {
    return [this.state.sliceDoc(), this.state.facet(lineEndingFacet)];
  }
}

const open = (lineEndingMode: LineEndingMode, text: string) => new TestEditor(lineEndingMode, text);

// The editors are built and edited while this table is, before any of its tests runs. In the third
// row the paste starts at 2, behind "a\n", so it is no new text and its mixed breaks stay; in the
// sixth the change covers the empty document, so CRLF is detected.
test.each<[string, TestEditor, string, LineEnding]>([
  ["typing in a Windows text", open("auto", "a\r\nb").pressEnter(), "a\r\nb\r\n", "CRLF"],
  ["typing in a Mac text", open("auto", "a\rb").pressEnter(), "a\rb\r", "CR"],
  ["pasting into a text", open("auto", "a\n").paste("b\r\nc\rd"), "a\nb\r\nc\rd", "LF"],
  ["pasting under LF", open("LF", "a").paste("b\r\nc"), "ab\nc", "LF"],
  ["pasting under CR", open("CR", "a").paste("b\r\nc\n"), "ab\rc\r", "CR"],
  ["filling an empty text", open("auto", "").paste("a\r\nb"), "a\r\nb", "CRLF"],
  ["a Mac text after another", open("auto", "a\r\nb").replaceAll("c\rd\re"), "c\rd\re", "CR"],
  ["a Windows text after a Mac one", open("auto", "a\rb").replaceAll("c\r\nd"), "c\r\nd", "CRLF"],
  ["a text without breaks", open("auto", "a\r\nb").replaceAll("c"), "c", "CRLF"],
  ["the setting becomes CR", open("auto", "a\r\nb\nc").setMode("CR"), "a\rb\rc", "CR"],
  ["the setting becomes auto", open("LF", "a\nb").setMode("auto"), "a\nb", "LF"],
  [
    "choosing what it is, for the rest",
    open("auto", "a\nb\rc").setLineEnding("LF"),
    "a\nb\nc",
    "LF",
  ],
  ["choosing another", open("auto", "a\nb\nc").setLineEnding("CRLF"), "a\r\nb\r\nc", "CRLF"],
])("%s", (_, editor, text, lineEnding) => {
  expect(editor.read()).toEqual([text, lineEnding]);
});

// The text starts with mixed breaks, so undo has to restore the exact characters; converting back
// to CRLF would not give "a\r\nb\nc".
test("undo and redo take the line ending along", () => {
  const editor = open("auto", "a\r\nb\nc").setLineEnding("CR");
  expect(editor.read()).toEqual(["a\rb\rc", "CR"]);
  expect(editor.undo().read()).toEqual(["a\r\nb\nc", "CRLF"]);
  expect(editor.redo().read()).toEqual(["a\rb\rc", "CR"]);
});

test("a text that came back converted is no longer its owner's", () => {
  const { state } = open("LF", "a\nb");
  // Only builds the transaction, so both calls start from "a\nb".
  const replace = (insert: string) =>
    state
      .update({
        changes: { from: 0, to: state.doc.length, insert },
        annotations: Transaction.remote.of(true),
      })
      .annotation(Transaction.remote);
  expect([replace("a\r\nb"), replace("c\nd")]).toEqual([false, true]);
});
