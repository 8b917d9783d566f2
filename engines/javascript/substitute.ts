import type { SubstPayload, SubstWorkerResult } from "../engine.ts";
import { getCachedRegex } from "./cached-regex.ts";
import { EXTRACTION_RESULT_SEPARATOR, joinExtractedPieces } from "./extraction.ts";
import { escapeUnescapedQuotes, unescapeReplacement } from "./replacement-escapes.ts";

type Substitution = Omit<SubstWorkerResult, "time">;

/** Replaces matches by the host's own rules ($1, $&, $<name>, …). */
export function substitute({ regex, flags, testString, substString }: SubstPayload): Substitution {
  const expression = getCachedRegex(regex, flags);
  const template = unescapeReplacement(escapeUnescapedQuotes(substString));
  let replacements = 0;
  // The host does not say how many matches it replaced, but calls this for each of them.
  expression.exec = (text) => {
    const match = RegExp.prototype.exec.call(expression, text);
    if (match) replacements++;
    return match;
  };
  return { result: testString.replace(expression, template), replacements };
}

/** The expanded replacements alone, joined. */
export function extract({ regex, flags, testString, substString }: SubstPayload): Substitution {
  const expression = getCachedRegex(regex, flags);
  const template = unescapeReplacement(
    EXTRACTION_RESULT_SEPARATOR + escapeUnescapedQuotes(substString) + EXTRACTION_RESULT_SEPARATOR,
  );
  return joinExtractedPieces(testString.replace(expression, template));
}
