import type { ParseResult } from "@sievelab/regex-parser";

/** "explicit": the user asked; "implicit": they typed, and get only what goes on from there. */
export type SuggestionTrigger = "explicit" | "implicit";

/** A question for what may come next in a pattern. Offsets are in UTF-16 code units. */
export interface SuggestionRequest {
  position: number;
  trigger: SuggestionTrigger;
  parseResult: ParseResult;
  /** The text that was typed last, when the cursor stands at its end. */
  insertedRange: { from: number; to: number } | null;
}
