/*
 * Lets tests write a pattern and its cursor as one string and read the suggestions as plain lists.
 * The marked text is parsed, turned into a request and passed to the real computation, whose
 * result the list helpers flatten.
 */
import { type ParseResult, parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { joinLabel } from "../templates/insertion-plan.ts";
import { computeSuggestions, type SuggestionResult } from "./compute-suggestions.ts";
import type { SuggestionTrigger } from "./suggestion-request.ts";
import type { SyntaxOption } from "./syntax-options.ts";

export interface MarkedPattern {
  parseResult: ParseResult;
  position: number;
}

/** Parses a pattern in which "¦" is the cursor. */
export function parseMarked(marked: string, flavor: RegexFlavor = "pcre2"): MarkedPattern {
  // Everything before the marker keeps its offset, so its index is the cursor in the source.
  const position = marked.indexOf("¦");
  const source = marked.replace("¦", "");
  return { parseResult: parseRegex(source, { flavor, flags: "" }), position };
}

/** Asks for suggestions at the cursor; for implicit ones, as if the character before it was typed last. */
export function suggest(
  marked: string,
  trigger: SuggestionTrigger = "explicit",
  flavor?: RegexFlavor,
): SuggestionResult | undefined {
  const { parseResult, position } = parseMarked(marked, flavor);
  // For "a{2¦" the range is 2 to 3, the "2" alone.
  const insertedRange = trigger === "implicit" ? { from: position - 1, to: position } : null;
  return computeSuggestions({ position, trigger, parseResult, insertedRange });
}

export function listOptions(result: SuggestionResult | undefined): SyntaxOption[] {
  // A slot result counts as no options, just like no result.
  return result?.type === "syntax" ? result.options : [];
}

export function listLabels(result: SuggestionResult | undefined): string[] {
  return listOptions(result).map(({ labelParts }) => joinLabel(labelParts));
}
