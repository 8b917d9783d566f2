/*
 * Hands a pattern's text and settings to the shared explainer, with the parser's own feature flags
 * and with invalid flags to be sanitized.
 */
import type { RegexData } from "@sievelab/schemas";
import { PARSER_FEATURE_FLAGS } from "../../engines/index.ts";
import { type ExplanationResult, explainPattern } from "../pattern/explain-pattern.ts";

/** Explains a pattern as the editor reads it. */
export function explainRegex({ regex, flags, delimiter, flavor }: RegexData): ExplanationResult {
  return explainPattern(regex, {
    flags,
    delimiter,
    flavor,
    featureFlags: PARSER_FEATURE_FLAGS,
    invalidFlagsBehavior: "sanitize",
  });
}
