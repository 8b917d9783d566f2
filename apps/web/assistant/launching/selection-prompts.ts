/*
 * Chooses the button label and the question for a selected text. In regex mode the choice depends
 * on whether the selection is matched; in pipeline mode there is a single question. The results
 * are translation keys, which the caller translates.
 */
import type { TextKey } from "@sievelab/translations";
import type { SelectionMatchStatus } from "../../editor/matches/index.ts";
import type { AssistantMode } from "../state/assistant-selectors.ts";

interface SelectionPrompt {
  /** On the button. */
  label: TextKey;
  /** What the button asks. */
  prompt: TextKey;
}

/**
 * Leaves open whether anything matches, so it suits selections that are partly matched or whose
 * status is unknown.
 */
const general: SelectionPrompt = {
  label: "Explain selection",
  prompt:
    "How does this regex apply to the selected text? Explain which parts match, if any, and why.",
};

/**
 * The `Record` type demands an entry for each status, so a status added later will not compile
 * until it has a prompt.
 */
const regexPrompts: Record<SelectionMatchStatus, SelectionPrompt> = {
  matched: {
    label: "Why this match?",
    prompt:
      "Why is the selected text included in this match? Explain the relevant parts of the regex.",
  },
  unmatched: {
    label: "Why no match?",
    prompt:
      "Why isn’t the selected text matched by this regex? Explain what prevents a match here.",
  },
  mixed: general,
  unknown: general,
};

/** The question that a selection suggests. */
export function getSelectionPrompt(
  mode: AssistantMode,
  status: SelectionMatchStatus,
): SelectionPrompt {
  return mode === "regex"
    ? regexPrompts[status]
    : {
        label: "Explain selection",
        prompt: "How does this pipeline transform the selected text?",
      };
}
