import type { PatternSuggestions } from "../pattern/index.ts";
import { suggestionExtensions } from "./completion/suggestion-extensions.ts";
import { SuggestionList } from "./list/suggestion-list.tsx";

/** All that completes a pattern while it is typed. */
export const patternSuggestions: PatternSuggestions = {
  extension: suggestionExtensions,
  SuggestionList,
};
