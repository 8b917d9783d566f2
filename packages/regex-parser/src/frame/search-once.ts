import type { EatUntilOptions, RegexScanner } from "./scanner.ts";

/**
 * Makes a function that reads up to a terminator as `eatUntil` does, and no stretch of text twice.
 *
 * A search that starts inside an earlier one ends where that one did. Without this a pattern that repeats an opening text
 * thousands of times, and never closes it, would be read to its end as often.
 */
export function createSearch(
  terminator: string,
  options: EatUntilOptions,
): (scanner: RegexScanner) => string {
  const searches = new WeakMap<RegexScanner, { start: number; end: number }>();
  return (scanner) => {
    const start = scanner.position;
    const earlier = searches.get(scanner);
    if (earlier && start >= earlier.start && start <= earlier.end - terminator.length) {
      scanner.reset(earlier.end);
      return scanner.string.slice(start, earlier.end);
    }
    const text = scanner.eatUntil(terminator, options);
    searches.set(scanner, { start, end: scanner.position });
    return text;
  };
}
