/*
 * Passes a request to the Java engine and packs the tuple it answers; one group count serves for
 * all matches of the pattern.
 */
import { javaMatches } from "../../../../engines/java/index.ts";
import { createUniformGroupLayout, type PackedMatchResult } from "../packed-match-result.ts";
import type { MatchPayload } from "../worker-messages.ts";
import { patternError } from "./java-errors.ts";
import { getJavaFlagBits } from "./java-flags.ts";

export function findMatches({
  regex,
  flags,
  testString,
}: Pick<MatchPayload, "regex" | "flags" | "testString">): PackedMatchResult {
  // An unknown flag letter throws before the engine is called. The letter g has no bit, so it goes
  // in as a boolean of its own.
  const [offsets, matchCount, groupCount, fault] = javaMatches(
    regex,
    testString,
    getJavaFlagBits(flags),
    flags.includes("g"),
  );
  // A fault is a message and an index, such as "Illegal repetition range" and 5.
  if (fault) throw patternError(...fault);
  return { offsets, ...createUniformGroupLayout(matchCount, groupCount) };
}
