import type { EditorView } from "@codemirror/view";
import type { SuggestionTrigger } from "../planning/suggestion-request.ts";
import { setSlotSession, slotSessionField } from "../sessions/slot-session-field.ts";
import type { CompletionOption, EditorTarget } from "./completion-option.ts";
import { getSlotCompletions } from "./slot-completions.ts";
import { setSuggestionList, suggestionListField } from "./suggestion-list-state.ts";
import { getSyntaxCompletions, requestSuggestions } from "./syntax-completions.ts";

/**
 * Opens the list of what may come next, or goes on in the slot at the cursor. When there is nothing to
 * offer, only a user who asked is told so. False when nothing was done.
 */
export function startSuggestions(
  editor: EditorTarget,
  trigger: SuggestionTrigger = "explicit",
): boolean {
  const { state } = editor;
  if (state.field(suggestionListField)?.options.length) return true;
  if (!state.field(slotSessionField)) {
    const result = requestSuggestions(state, trigger);
    if (result?.type !== "slot") {
      return openList(editor, trigger, result ? getSyntaxCompletions(result) : []);
    }
    const { session } = result;
    const active = session.slots[session.activeIndex];
    editor.dispatch(
      state.update({
        effects: setSlotSession.of(session),
        // What is typed next replaces the value.
        selection:
          trigger === "explicit" && active ? { anchor: active.from, head: active.to } : undefined,
      }),
    );
  }
  return openList(editor, trigger, getSlotCompletions(editor.state));
}

function openList(
  { state, dispatch }: EditorTarget,
  trigger: SuggestionTrigger,
  options: readonly CompletionOption[],
): boolean {
  if (options.length === 0 && trigger === "implicit") return false;
  const selectedIndex = options.length > 0 ? 0 : -1;
  dispatch(state.update({ effects: setSuggestionList.of({ trigger, options, selectedIndex }) }));
  return true;
}

export function closeList(view: EditorView): void {
  if (view.state.field(suggestionListField)) view.dispatch({ effects: setSuggestionList.of(null) });
}

/** What an update of the editor did that may call for other suggestions. */
export interface SuggestionCause {
  docChanged: boolean;
  /** The user wrote or deleted something, and did not choose or undo it. */
  isWritten: boolean;
  /** A slot was being filled in before. */
  hadSession: boolean;
}

/** Brings the list up to date after an update: with the slot, or with what was typed. */
export function refreshSuggestions(
  view: EditorView,
  { docChanged, isWritten, hadSession }: SuggestionCause,
): void {
  const { state } = view;
  const list = state.field(suggestionListField);
  if (state.field(slotSessionField)) {
    if (!docChanged && list) return;
    const options = getSlotCompletions(state);
    if (options.length > 0) openList(view, "implicit", options);
    else closeList(view);
    return;
  }
  if (hadSession || !isWritten) {
    closeList(view);
    return;
  }
  if (list) {
    const result = requestSuggestions(state, list.trigger);
    if (result?.type === "syntax") {
      openList(view, list.trigger, getSyntaxCompletions(result));
      return;
    }
    closeList(view);
  }
  if (view.hasFocus && state.selection.main.empty) startSuggestions(view, "implicit");
}
