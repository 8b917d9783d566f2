/*
 * Checks which sentence the user reads for an engine's error code or text, first with a table in
 * English, then with translations set. The translations are state that both tests share.
 */
import { EngineErrorCode } from "@sievelab/engines";
import { updateTranslations } from "@sievelab/translations";
import { afterEach, expect, test } from "vitest";
import { getEngineErrorMessage } from "./engine-errors.ts";

// Otherwise the German texts of one test would still be there in the next.
afterEach(() => updateTranslations({}));

const tooLarge =
  "The compiled expression is too large for the regex engine. Simplify the expression or reduce repetition counts.";
const outOfMemory =
  "The regex engine ran out of memory. Simplify the expression or use a smaller test string.";
const halted = "Catastrophic backtracking was detected and execution of the expression was halted.";

// A known text may carry an offset behind it, but a space at the end or one more letter, as in
// "OutOfMemoryErrors", makes it unknown, and it comes back unchanged.
test.each<[string | number, string]>([
  ["regular expression is too large", tooLarge],
  ["regular expression is too large - offset: 12", tooLarge],
  ["regular expression is too large ", "regular expression is too large "],
  [EngineErrorCode.PCRE2_ERROR_HEAPLIMIT, outOfMemory],
  [-48, outOfMemory],
  [-6, outOfMemory],
  ["ENGINE_MEMORY_ERROR", outOfMemory],
  ["System.OutOfMemoryException: Insufficient memory", outOfMemory],
  ["java.lang.OutOfMemoryError", outOfMemory],
  ["OutOfMemoryErrors", "OutOfMemoryErrors"],
  [-47, halted],
  [-8, halted],
  [-53, "The internal recursion limit was reached."],
  [-2147483648, "The match result does not fit in the available memory."],
  ["FAILED_TO_INITIALIZE_ENGINE", "Unable to initialize the regex engine."],
  ["UNKNOWN_ERROR", "The regex engine reported an unknown error."],
  [-1, "The regex engine reported error code -1."],
  ["missing ) - offset: 3", "missing ) - offset: 3"],
])("%j reads %s", (error, message) => {
  expect(getEngineErrorMessage(error)).toBe(message);
});

test("messages are translated, an engine's own text is not", () => {
  // The engine's own text gets an entry on purpose: without one, the last check would pass even if
  // that text were looked up.
  updateTranslations({
    "The regex engine reported error code {1}.": "Fehler {1}.",
    "missing )": "falsch",
  });
  expect(getEngineErrorMessage(-1)).toBe("Fehler -1.");
  expect(getEngineErrorMessage("missing )")).toBe("missing )");
});
