import type { UnitTest } from "@sievelab/schemas";
import { type RefCallback, useState } from "react";

/** How many tests are drawn before it is known where the view is. */
const FIRST_TESTS = 50;
/** How far from the view tests are drawn, so that they are there when one scrolls. */
const MARGIN = "500px";

/**
 * Chooses the tests to draw: a list of thousands would hold up the page. `watch` is for the place of
 * each test, which has its key in `data-key`. An open test stays, since its height is its own. The
 * wanted ones are drawn wherever they are.
 */
export function useDrawnTests(
  tests: readonly UnitTest[],
  wantedKeys: readonly string[],
): { drawnKeys: ReadonlySet<string>; watch: RefCallback<HTMLElement> } {
  const [drawnKeys, setDrawnKeys] = useState<ReadonlySet<string>>(
    () => new Set(tests.slice(0, FIRST_TESTS).map(({ key }) => key)),
  );
  const missingKeys = wantedKeys.filter((key) => !drawnKeys.has(key));
  if (missingKeys.length > 0) {
    setDrawnKeys(new Set([...drawnKeys, ...missingKeys]));
  }
  const [watch] = useState(() => {
    const observer = new IntersectionObserver(
      (entries) =>
        setDrawnKeys((last) => {
          const next = new Set(last);
          for (const { target, isIntersecting } of entries) {
            const { key = "", open } = (target as HTMLElement).dataset;
            if (isIntersecting) next.add(key);
            else if (open === undefined) next.delete(key);
          }
          return next;
        }),
      { scrollMargin: MARGIN },
    );
    return (place: HTMLElement | null) => {
      if (!place) return;
      observer.observe(place);
      return () => observer.unobserve(place);
    };
  });
  return { drawnKeys, watch };
}
