/*
 * Runs pastes, undo and redo on a bare state, without a view, to show which replaced texts the
 * history still holds once their total length passes its limit.
 */
import { redo, undo } from "@codemirror/commands";
import { EditorState, Text, type TransactionSpec } from "@codemirror/state";
import { expect, test } from "vitest";
import { editingCompartment, editingExtension } from "./editing-mode.ts";

test("of long texts that were replaced only the latest come back", () => {
  let state = EditorState.create({
    doc: "first",
    extensions: editingCompartment.of(editingExtension(false)),
  });
  const dispatch = (next: { state: EditorState }) => {
    state = next.state;
  };
  const paste = (changes: TransactionSpec["changes"]) =>
    dispatch(state.update({ changes, userEvent: "input.paste" }));
  const run = (command: typeof undo) => {
    const hasRun = command({ state, dispatch });
    return hasRun && state.sliceDoc(0, 2);
  };

  for (const sign of "abcd") {
    // 99 letters a line and 599,999 breaks make 59,999,999 characters: one such text stays within
    // the limit of 100,000,000, two do not.
    const insert = Text.of(Array(600_000).fill(sign.repeat(99)));
    paste({ from: 0, to: state.doc.length, insert });
  }
  paste({ from: 0, to: 1, insert: "x" });
  // Replacing c by d began the history anew with that change, so nothing is left to undo after cc.
  expect([run(undo), run(undo), run(undo)]).toEqual(["dd", "cc", false]);
  expect([run(redo), run(redo), run(redo)]).toEqual(["dd", "xd", false]);

  paste({ from: 0, to: state.doc.length, insert: "short" });
  expect([run(undo), run(undo)]).toEqual(["xd", false]);
});
