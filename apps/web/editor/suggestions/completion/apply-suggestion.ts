import { isolateHistory } from "@codemirror/commands";
import { Annotation, type StateEffect } from "@codemirror/state";
import { getParseResult } from "../../pattern/index.ts";
import { getDocumentText } from "../../text-editor/index.ts";
import type { SyntaxOption } from "../planning/syntax-options.ts";
import { setSlotSession, slotSessionField } from "../sessions/slot-session-field.ts";
import { type SlotAction, takeSlotStep } from "../sessions/slot-steps.ts";
import { type WrittenOption, writeSyntaxOption } from "../sessions/write-option.ts";
import type { EditorTarget } from "./completion-option.ts";
import { noteWrittenForm } from "./written-forms.ts";

/** Marks what a suggestion wrote: it asks for no further suggestions. */
export const appliedSuggestion = Annotation.define<true>();

/** Writes a form into the pattern and goes to its first slot. */
export function applySyntaxOption(editor: EditorTarget, option: SyntaxOption): void {
  const { state } = editor;
  const written = writeSyntaxOption(option, getParseResult(state), state.selection.main.head);
  dispatchStep(editor, written, "input.complete", noteWrittenForm.of(option.from));
}

/** Does what an action means for the active slot; false when it means nothing there. */
export function applySlotAction(editor: EditorTarget, action: SlotAction): boolean {
  const session = editor.state.field(slotSessionField);
  const step = session && takeSlotStep(session, getDocumentText(editor.state), action);
  if (!step) return false;
  const { change, caret } = step;
  dispatchStep(
    editor,
    { change, selection: { anchor: caret, head: caret }, session: step.session },
    action.type === "input" ? "input.type" : "input.complete",
  );
  return true;
}

type Step = Omit<WrittenOption, "change"> & Partial<Pick<WrittenOption, "change">>;

/** One transaction, and one step of the history, for all that a choice or a key does. */
function dispatchStep(
  { state, dispatch }: EditorTarget,
  { change, selection, session }: Step,
  userEvent: "input.type" | "input.complete",
  ...effects: readonly StateEffect<unknown>[]
): void {
  dispatch(
    state.update({
      changes: change && { from: change.from, to: change.to, insert: change.text },
      selection,
      effects: [setSlotSession.of(session ?? null), ...effects],
      annotations: [appliedSuggestion.of(true), isolateHistory.of("full")],
      scrollIntoView: true,
      userEvent,
    }),
  );
}
