import type { StateCommand } from "@codemirror/state";
import type { ReactNode } from "react";
import type { SuggestionCategory } from "../planning/option-ranks.ts";
import type { LabelPart } from "../templates/insertion-plan.ts";

/** An editor, as far as its text and selection go. */
export type EditorTarget = Parameters<StateCommand>[0];

/** One row of the list of suggestions. */
export interface CompletionOption {
  id: string;
  /** Syntax and the names of its slots. */
  label: readonly LabelPart[];
  description?: ReactNode;
  category?: SuggestionCategory;
  /** Rows of other sections are set apart. */
  section?: string;
  /** Leaves the slot; set apart from the values. */
  isSuffix?: boolean;
  apply: (editor: EditorTarget) => void;
}
