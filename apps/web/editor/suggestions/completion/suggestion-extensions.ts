import { type Extension, Prec } from "@codemirror/state";
import { EditorView, type KeyBinding, keymap, ViewPlugin, type ViewUpdate } from "@codemirror/view";
import { slotMarks } from "../sessions/slot-marks.ts";
import { setSlotSession, slotSessionField } from "../sessions/slot-session-field.ts";
import { appliedSuggestion, applySlotAction } from "./apply-suggestion.ts";
import { insertedRangeField } from "./inserted-range.ts";
import { getOptionId, LIST_ID } from "./list-ids.ts";
import { moveSelection, PAGE_STEP } from "./move-selection.ts";
import { refreshSuggestions, startSuggestions } from "./start-suggestions.ts";
import { setSuggestionList, suggestionListField } from "./suggestion-list-state.ts";
import { typeOverWrittenEnd, writtenFormsField } from "./written-forms.ts";

/** Chooses the selected option, or goes to the next slot while the list is closed. */
function acceptSuggestion(view: EditorView): boolean {
  const list = view.state.field(suggestionListField);
  const selected = list?.options[list.selectedIndex];
  if (!selected) return applySlotAction(view, { type: "next" });
  selected.apply(view);
  return true;
}

/** Closes the list and ends the filling in of slots. */
function dismissSuggestions(view: EditorView): boolean {
  const { state } = view;
  if (!state.field(suggestionListField) && !state.field(slotSessionField)) return false;
  view.dispatch({ effects: [setSuggestionList.of(null), setSlotSession.of(null)] });
  return true;
}

const keys: readonly KeyBinding[] = [
  { key: "Ctrl-Space", run: (view) => startSuggestions(view) },
  { key: "Enter", run: acceptSuggestion },
  // Otherwise it would also close a dialog around the editor.
  { key: "Escape", run: dismissSuggestions, stopPropagation: true },
  { key: "ArrowDown", run: (view) => moveSelection(view, 1) },
  { key: "ArrowUp", run: (view) => moveSelection(view, -1) },
  { key: "PageDown", run: (view) => moveSelection(view, PAGE_STEP) },
  { key: "PageUp", run: (view) => moveSelection(view, -PAGE_STEP) },
];

/** Keeps the suggestions up with the text. The editor must have finished its update for that. */
class SuggestionUpdater {
  #isDestroyed = false;

  update({ view, startState, state, docChanged, transactions }: ViewUpdate): void {
    const sessionBefore = startState.field(slotSessionField, false);
    if (!docChanged && sessionBefore === state.field(slotSessionField)) return;
    const isWritten = transactions.some(
      (each) =>
        each.docChanged &&
        (each.isUserEvent("input") || each.isUserEvent("delete")) &&
        !each.annotation(appliedSuggestion),
    );
    const hadSession = !!sessionBefore;
    queueMicrotask(() => {
      if (!this.#isDestroyed) refreshSuggestions(view, { docChanged, isWritten, hadSession });
    });
  }

  destroy(): void {
    this.#isDestroyed = true;
  }
}

/** Tells assistive technology which row of the list is selected, as the focus stays in the editor. */
const listAttributes = EditorView.contentAttributes.compute([suggestionListField], (state) => {
  const list = state.field(suggestionListField);
  if (!list) return { "aria-autocomplete": "list" };
  return {
    "aria-autocomplete": "list",
    "aria-controls": LIST_ID,
    ...(list.selectedIndex >= 0 && { "aria-activedescendant": getOptionId(list.selectedIndex) }),
  };
});

/** What completes a pattern while it is typed, except for the list itself. */
export const suggestionExtensions: Extension = [
  slotSessionField,
  insertedRangeField,
  writtenFormsField,
  suggestionListField,
  listAttributes,
  slotMarks,
  ViewPlugin.fromClass(SuggestionUpdater),
  Prec.highest(keymap.of(keys)),
  EditorView.inputHandler.of(
    (view, from, to, text) =>
      applySlotAction(view, { type: "input", from, to, text }) || typeOverWrittenEnd(view, text),
  ),
];
