import type { RegexFlavor } from "../frame/flavors.ts";
import { knownDifferences } from "./known-differences.ts";

interface Comparison {
  flavor: RegexFlavor;
  flags: string;
  patterns: readonly string[];
  /** Lists what the parser finds wrong with a pattern. */
  findParserErrors: (pattern: string) => readonly string[];
  /** The engine's message for a pattern that it refuses. */
  findEngineError: (pattern: string) => string | undefined;
}

/**
 * Lists the patterns in which the parser finds an error and the engine none, or the other way round.
 *
 * The known differences are tried as well, and listed when they are none any more.
 */
export function listDisagreements(comparison: Comparison): string[] {
  const { flavor, flags, findParserErrors, findEngineError } = comparison;
  const known = knownDifferences.filter(
    (difference) => difference.flavor === flavor && (difference.flags ?? [""]).includes(flags),
  );
  const knownPatterns = new Set(known.flatMap(({ patterns }) => patterns));
  return [...new Set([...comparison.patterns, ...knownPatterns])].flatMap((pattern) => {
    const parserErrors = findParserErrors(pattern);
    const engineError = findEngineError(pattern);
    const differs = parserErrors.length > 0 !== (engineError !== undefined);
    if (differs === knownPatterns.has(pattern)) return [];
    const parser = parserErrors.join(", ") || "sound";
    return [`${pattern}   parser: ${parser}   engine: ${engineError ?? "sound"}`];
  });
}
