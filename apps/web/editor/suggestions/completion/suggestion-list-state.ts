import { StateEffect, StateField, type Transaction } from "@codemirror/state";
import type { SuggestionTrigger } from "../planning/suggestion-request.ts";
import type { CompletionOption } from "./completion-option.ts";

/** The list of suggestions while it is open. Without options it says that there are none. */
export interface SuggestionListState {
  trigger: SuggestionTrigger;
  options: readonly CompletionOption[];
  /** -1 when no option is selected. */
  selectedIndex: number;
}

/** Opens the list, or closes it with null. */
export const setSuggestionList = StateEffect.define<SuggestionListState | null>();
export const selectSuggestion = StateEffect.define<number>();

export const suggestionListField = StateField.define<SuggestionListState | null>({
  create: () => null,
  update(list, transaction) {
    // After a key press the list stays until its new options are known, in the same task.
    let next = isOutdated(list, transaction) ? null : list;
    for (const effect of transaction.effects) {
      if (effect.is(setSuggestionList)) next = effect.value;
      if (effect.is(selectSuggestion) && next) next = { ...next, selectedIndex: effect.value };
    }
    return next;
  },
});

function isOutdated(list: SuggestionListState | null, transaction: Transaction): boolean {
  if (!transaction.docChanged) return transaction.selection !== undefined;
  const isKeyPress =
    transaction.isUserEvent("input.type") || transaction.isUserEvent("delete.backward");
  return !isKeyPress || list?.options.length === 0;
}
