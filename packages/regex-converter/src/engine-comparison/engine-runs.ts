/*
 * Opens one engine per flavour and hands back a single function that picks the engine, runs the
 * pattern and caches the outcome. Failures become strings instead of exceptions, so callers have
 * to check for a string before they read matches.
 */
import { getDelimiters, REGEX_FLAVORS, type RegexFlavor } from "@sievelab/regex-parser";
import type { Engine } from "../../../../engines/engine.ts";
import { MatchResult } from "../../../../engines/match-result.ts";
import { openEngine } from "../../../../engines/open-engine.ts";
import type { PatternText } from "../records.ts";

/** The groups of each match that took part, by their numbers; or what the engine says instead. */
export type Findings = ReadonlyMap<number, string>[] | string;

/** Runs a pattern over a text. */
export type RunPattern = (pattern: PatternText, testString: string) => Findings;

/** Loads all engines; each remembers what it has found, as many conversions end in the same pattern. */
export async function loadEngines(): Promise<RunPattern> {
  const engines = new Map(
    await Promise.all(
      REGEX_FLAVORS.map(
        async (flavor): Promise<[RegexFlavor, Engine]> => [flavor, await openEngine(flavor)],
      ),
    ),
  );
  const known = new Map<string, Findings>();
  return (pattern, testString) => {
    // The separator keeps neighbouring fields apart: flags "g" with regex "ab" must not share a
    // key with flags "ga" and regex "b".
    const key = [pattern.flavor, pattern.delimiter, pattern.flags, pattern.regex, testString].join(
      "\0",
    );
    let findings = known.get(key);
    // Failures are cached as well, even one with an empty message. Callers share the cached array
    // and must not change it.
    if (findings === undefined) {
      const engine = engines.get(pattern.flavor);
      findings = engine ? runPattern(engine, pattern, testString) : "no engine";
      known.set(key, findings);
    }
    return findings;
  };
}

function runPattern(
  engine: Engine,
  { flavor, regex, flags, delimiter = getDelimiters(flavor)[0] ?? "" }: PatternText,
  testString: string,
): Findings {
  try {
    const { packedMatchResult } = engine.match(
      { regex, flags, testString, delimiter },
      { flavor, isDebugging: false, calculateSteps: false },
    );
    return new MatchResult(packedMatchResult, testString).getMatchResult().map((groups) => {
      const ranges = new Map<number, string>();
      for (const { isParticipating, groupNum, start, end, startUtf16, endUtf16 } of groups) {
        // Groups that took no part are left out, which tells them from an empty match such as
        // "3-3". UTF-16 offsets win where given, as they index JavaScript strings.
        if (isParticipating) ranges.set(groupNum, `${startUtf16 ?? start}-${endUtf16 ?? end}`);
      }
      return ranges;
    });
  } catch (error) {
    return error instanceof Error ? error.message : String(error);
  }
}
