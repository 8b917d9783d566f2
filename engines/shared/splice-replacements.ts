import { EngineError } from "@sievelab/worker-client";
import type { Substitution, SubstPayload, SubstWorkerOptions } from "../engine.ts";

/**
 * Puts the texts in the place of the matches, or joins them. For engines that cannot replace by
 * themselves: the page has found the matches, in ascending order, and expanded a replacement for each.
 */
export function spliceReplacements(
  { testString, precomputedReplacements }: SubstPayload,
  { extractionMode }: Pick<SubstWorkerOptions, "extractionMode">,
): Substitution {
  if (!precomputedReplacements) throw new EngineError("Expected generic substitution payload");
  let result = "";
  let position = 0;
  for (const { start, end, replacement } of precomputedReplacements) {
    if (!extractionMode) result += testString.slice(position, start);
    result += replacement;
    position = end;
  }
  if (!extractionMode) result += testString.slice(position);
  return { result, replacements: precomputedReplacements.length };
}
