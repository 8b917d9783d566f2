import type { SubstPayload, SubstWorkerOptions, SubstWorkerResult } from "../engine.ts";
import { escapeUnescapedQuotes, unescapeReplacement } from "../javascript/replacement-escapes.ts";
import { patternError } from "./java-errors.ts";
import { getJavaFlagBits } from "./java-flags.ts";
import { javaSubstitute, javaSubstituteList } from "./java-regex.ts";

/** Replaces matches, or, to extract, returns the expanded replacements alone. */
export function substitute(
  { regex, flags, testString, substString }: SubstPayload,
  { extractionMode }: Pick<SubstWorkerOptions, "extractionMode">,
): Omit<SubstWorkerResult, "time"> {
  const run = extractionMode ? javaSubstituteList : javaSubstitute;
  const substitution = run(
    regex,
    testString,
    getJavaFlagBits(flags),
    prepareReplacement(substString),
    flags.includes("g"),
  );
  if (substitution.length === 2) {
    const [, [, message, , index]] = substitution;
    throw patternError(message, index);
  }
  const [[result, replacements]] = substitution;
  return { result, replacements };
}

/**
 * Turns escapes such as `\n` and `\x41` into what they denote. Those that Java's own replacement syntax
 * knows, a backslash before a digit, a dollar sign or a backslash, reach the engine as they are.
 */
function prepareReplacement(substString: string): string {
  const kept = escapeUnescapedQuotes(substString).replace(/\\([\d$\\])/g, (sequence, escaped) =>
    escaped === "\\" ? sequence + sequence : `\\${sequence}`,
  );
  return unescapeReplacement(kept);
}
