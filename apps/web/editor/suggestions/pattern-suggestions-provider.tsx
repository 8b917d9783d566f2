import { type ReactNode, useEffect, useState } from "react";
import { type PatternSuggestions, PatternSuggestionsContext } from "../pattern/index.ts";

/** Gives the pattern editors within it suggestions, as soon as the page has nothing more urgent to do. */
export function PatternSuggestionsProvider({ children }: { children: ReactNode }) {
  const [suggestions, setSuggestions] = useState<PatternSuggestions | null>(null);
  useEffect(() => {
    let isMounted = true;
    const load = async () => {
      const { patternSuggestions } = await import("./pattern-suggestions.ts");
      if (isMounted) setSuggestions(patternSuggestions);
    };
    const request = requestIdleCallback(() => void load(), { timeout: LONGEST_WAIT });
    return () => {
      isMounted = false;
      cancelIdleCallback(request);
    };
  }, []);
  return <PatternSuggestionsContext value={suggestions}>{children}</PatternSuggestionsContext>;
}

/** In milliseconds. */
const LONGEST_WAIT = 1000;
