/*
 * Checks which queries find a text: each typed word must be part of a word or one slip away from
 * it.
 */
import { expect, test } from "vitest";
import { matchesQuery } from "./matches-query.ts";

const timeLimit = "Matching › Execution & results Maximum execution time Timeout";
const language = "General › Behavior Language French / Français Russian / Русский";

// "tmieuot" has two swaps, one too many; "exc" is too short for a slip; "&" leaves no word to look
// for.
test.each([
  ["timeout", timeLimit, true],
  ["tiemout", timeLimit, true],
  ["timeut", timeLimit, true],
  ["timeoutt", timeLimit, true],
  ["tameout", timeLimit, true],
  ["tmieuot", timeLimit, false],
  ["time MAX", timeLimit, true],
  ["time minimum", timeLimit, false],
  ["exe", timeLimit, true],
  ["exc", timeLimit, false],
  ["behaviour", language, true],
  ["francais", language, true],
  ["РУССКИЙ", language, true],
  ["&", timeLimit, false],
])("%j finds %j: %s", (query, text, isFound) => {
  expect(matchesQuery(query, text)).toBe(isFound);
});
