import { useEffect, useRef, useState } from "react";
import { switchLanguage } from "../../page/index.ts";

/**
 * Makes the application speak another language once the component is gone, if it was chosen
 * meanwhile. Not at once: every page is loaded again for it.
 */
export function useLanguageChange(language: string): void {
  const [spoken] = useState(language);
  const chosen = useRef(language);
  useEffect(() => {
    chosen.current = language;
  }, [language]);
  useEffect(
    () => () => {
      if (chosen.current !== spoken) void switchLanguage(chosen.current);
    },
    [spoken],
  );
}
