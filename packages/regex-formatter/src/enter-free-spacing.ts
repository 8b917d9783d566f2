import { type ParserOptions, parseRegex } from "@sievelab/regex-parser";
import { type FormatRegexOptions, type FormatRegexResult, formatRegex } from "./format-regex.ts";
import { hasSameMeaning } from "./pattern-meaning.ts";

/** Escapes of control characters that every flavour with free spacing has. */
const controlEscapes = new Map([
  ["\t", "\\t"],
  ["\n", "\\n"],
  ["\v", "\\x0B"],
  ["\f", "\\f"],
  ["\r", "\\r"],
]);

/** What free spacing ignores in one flavour or another, or takes for the start of a comment. */
const lostCharacter = /^[\t-\r \x85\u200e\u200f\u2028\u2029#]$/;

/** Formats a pattern without free spacing for flags that bring it. */
export function formatForFreeSpacing(
  regex: string,
  parserOptions: ParserOptions,
  flags: string,
  options: FormatRegexOptions,
): FormatRegexResult {
  const freeOptions = { ...parserOptions, flags };
  const escaped = escapeSpaces(regex, parserOptions);
  const isSafe = hasSameMeaning(parseRegex(regex, parserOptions), parseRegex(escaped, freeOptions));
  if (!isSafe) return { status: "changes-meaning" };
  const result = formatRegex(escaped, freeOptions, options);
  return result.status === "no-change" ? { status: "success", formattedRegex: escaped } : result;
}

/** Escapes the characters that free spacing would take out of the pattern. */
function escapeSpaces(regex: string, parserOptions: ParserOptions): string {
  const losesInClasses = ["java", "rust"].includes(parserOptions.flavor);
  let escaped = "";
  let end = 0;
  for (const { type, string, position, parent } of parseRegex(regex, parserOptions).tokens) {
    const isLost = losesInClasses || parent?.type !== "char-class";
    if (type !== "text" || !lostCharacter.test(string) || !isLost) continue;
    escaped += regex.slice(end, position.start) + (controlEscapes.get(string) ?? `\\${string}`);
    end = position.end;
  }
  return escaped + regex.slice(end);
}
