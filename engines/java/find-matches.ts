/*
 * Turns a payload into one call of `javaMatches` and repacks its answer: the offsets pass through,
 * and the two counts give the layout.
 */
import type { MatchPayload } from "../engine.ts";
import { createUniformGroupLayout, type PackedMatchResult } from "../packed-match-result.ts";
import { patternError } from "./java-errors.ts";
import { getJavaFlagBits } from "./java-flags.ts";
import { javaMatches } from "./java-regex.ts";

export function findMatches({
  regex,
  flags,
  testString,
}: Pick<MatchPayload, "regex" | "flags" | "testString">): PackedMatchResult {
  const [offsets, matchCount, groupCount, fault] = javaMatches(
    regex,
    testString,
    getJavaFlagBits(flags),
    flags.includes("g"),
  );
  // A fault comes with counts of 0 and must not pass for a text without matches.
  if (fault) throw patternError(...fault);
  return { offsets, ...createUniformGroupLayout(matchCount, groupCount) };
}
