/*
 * Runs the engine on one case and puts offsets, replacements or errors into the form of Java's
 * answers, so that the two can be compared directly.
 */
import { javaMatches, javaSubstitute } from "../java-regex.ts";
import type { Case } from "./generate-cases.ts";
import type { Answer } from "./run-java.ts";

/** What the engine makes of a case, in the form in which the real Java answers. */
export function answerOf({ flags, pattern, text, replacement }: Case): Answer {
  try {
    const [offsets, , , fault] = javaMatches(pattern, text, flags, true);
    if (fault) return { error: [...fault] };
    // `replace` catches its own errors, so a replacement that throws still leaves the offsets in
    // the answer, next to `replaceThrows`.
    return { offsets: Array.from(offsets), ...replace({ flags, pattern, text, replacement }) };
  } catch (error) {
    return { matchThrows: error instanceof Error ? error.message : String(error) };
  }
}

function replace({ flags, pattern, text, replacement }: Case): Answer {
  const substitute = (global: boolean) =>
    javaSubstitute(pattern, text, flags, replacement, global)[0]?.[0];
  try {
    return { all: substitute(true), first: substitute(false) };
  } catch (error) {
    return { replaceThrows: error instanceof Error ? error.message : String(error) };
  }
}
