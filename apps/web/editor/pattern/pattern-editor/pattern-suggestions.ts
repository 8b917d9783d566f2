import type { Extension } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import { type ComponentType, createContext } from "react";

/**
 * What completes a pattern while it is typed. Suggestions build on the pattern editor's parse, so the
 * editor does not import them: whoever mounts the page hands them over.
 */
export interface PatternSuggestions {
  extension: Extension;
  SuggestionList: ComponentType<{ cmInstance: EditorView }>;
}

export const PatternSuggestionsContext = createContext<PatternSuggestions | null>(null);
