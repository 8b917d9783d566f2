/*
 * Turns the pattern at the cursor into rows for the suggestion list, in two steps. The request may
 * yield a slot to fill in, syntax options or nothing, and only a syntax result can be mapped to
 * rows, so callers check its type in between.
 */
import type { EditorState } from "@codemirror/state";
import { getTranslation, t } from "@sievelab/translations";
import { explanationContentToText, getTokenTitle } from "../../../explanation/index.ts";
import { getParseResult } from "../../pattern/index.ts";
import { computeSuggestions, type SuggestionResult } from "../planning/compute-suggestions.ts";
import type { SuggestionTrigger } from "../planning/suggestion-request.ts";
import { applySyntaxOption } from "./apply-suggestion.ts";
import type { CompletionOption } from "./completion-option.ts";
import { insertedRangeField } from "./inserted-range.ts";

type SyntaxResult = Extract<SuggestionResult, { type: "syntax" }>;

/** Asks what may come next at the cursor of an editor. */
export function requestSuggestions(
  state: EditorState,
  trigger: SuggestionTrigger,
): SuggestionResult | undefined {
  // With a selection, the end that moves counts as the cursor.
  return computeSuggestions({
    position: state.selection.main.head,
    trigger,
    parseResult: getParseResult(state),
    insertedRange: state.field(insertedRangeField),
  });
}

/** The forms on offer as rows of the list. */
export function getSyntaxCompletions({ options }: SyntaxResult): CompletionOption[] {
  return options.map((option) => {
    const { id, action, labelParts, category, section, tokenDetails } = option;
    // The title is made plain text because it may go into the translated message for closing a
    // form.
    const title = explanationContentToText(getTokenTitle(tokenDetails), {
      translate: getTranslation,
    });
    return {
      id,
      label: labelParts,
      description: action === "close" ? t("Close {1}", title) : title,
      category,
      section: section.name,
      // Applying needs the planned option itself, not the row made from it.
      apply: (editor) => applySyntaxOption(editor, option),
    };
  });
}
