/*
 * Answers substitution requests from replacements that the payload already carries, so no pattern
 * is run here: extraction joins the texts alone, substitution splices them into the test string.
 */
import { EngineError } from "@sievelab/worker-client";
import { serveSubstitutions } from "../serve-engine.ts";
import { spliceReplacements } from "./splice-replacements.ts";

serveSubstitutions(({ testString, precomputedReplacements }, { extractionMode }) => {
  // An empty list passes, as arrays are truthy, and counts zero replacements.
  if (!precomputedReplacements) throw new EngineError("Expected generic substitution payload");
  return {
    result: extractionMode
      ? precomputedReplacements.map(({ replacement }) => replacement).join("")
      : spliceReplacements(testString, precomputedReplacements),
    replacements: precomputedReplacements.length,
  };
});
