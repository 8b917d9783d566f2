/*
 * Passes a replacement on to the Python engine. For extraction it sets a separator on both sides
 * of the replacement, by which the wanted pieces can be told from the text between matches.
 */
import type { SubstPayload, SubstWorkerOptions, SubstWorkerResult } from "../engine.ts";
import { EXTRACTION_RESULT_SEPARATOR, joinExtractedPieces } from "../javascript/extraction.ts";
import type { PythonEngine } from "./python-engine.ts";

/** Replaces matches, or, to extract, returns the replacements alone. */
export function substitute(
  engine: PythonEngine,
  { regex, flags, testString, substString }: SubstPayload,
  { extractionMode }: SubstWorkerOptions,
): Omit<SubstWorkerResult, "time"> {
  if (!extractionMode) return engine.runReplace(regex, flags, testString, substString);
  // With S as separator, replacing b(.) by <\1> in "abc bd" gives "aS<c>S S<d>S", from which
  // "<c><d>" is joined.
  const marked = EXTRACTION_RESULT_SEPARATOR + substString + EXTRACTION_RESULT_SEPARATOR;
  const { result, replacements } = engine.runReplace(regex, flags, testString, marked);
  return { result: joinExtractedPieces(result).result, replacements };
}
