import type { RegexFlavor } from "../frame/flavors.ts";
import { knownDifferences } from "./known-differences.ts";

export interface Comparison {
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

/** Reads a list with a pattern on each line; empty lines and those that begin with two slashes are none. */
export function listPatterns(lines: string): string[] {
  return lines.split("\n").filter((line) => line !== "" && !line.startsWith("//"));
}

/** Gives the judgement of an engine whose `compile` throws where it refuses a pattern. */
export function compilingJudge(
  compile: (pattern: string) => unknown,
): Comparison["findEngineError"] {
  return (pattern) => {
    try {
      compile(pattern);
      return undefined;
    } catch (error) {
      return error instanceof Error ? error.message : String(error);
    }
  };
}

/**
 * Gives the judgement of an engine that the tests cannot run, recorded in a list of what it refused.
 *
 * On a line of `refusals` stand a pattern, a tab and the engine's message; it took all other `patterns`.
 */
export function recordedJudge(
  patterns: readonly string[],
  refusals: string,
): Comparison["findEngineError"] {
  const judged = new Set(patterns);
  const messages = new Map(
    listPatterns(refusals).map((line): [string, string] => {
      const [pattern = "", message = ""] = line.split("\t");
      return [pattern, message];
    }),
  );
  return (pattern) => {
    if (!judged.has(pattern)) throw new Error(`The engine has not judged ${pattern}`);
    return messages.get(pattern);
  };
}
