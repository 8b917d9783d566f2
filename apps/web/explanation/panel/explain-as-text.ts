import type { RegexData } from "@sievelab/schemas";
import { getRegexParserOptions } from "../../engines/index.ts";
import { explainPattern } from "../pattern/explain-pattern.ts";
import { explanationToText } from "../pattern/explanation-text.ts";

/** The explanation of a pattern as it is copied; a verbose one tells also what shows on hovering. */
export function explainAsText(data: RegexData, verbose: boolean): string {
  return explanationToText(explainPattern(data.regex, getRegexParserOptions(data)), { verbose });
}
