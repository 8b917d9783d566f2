import type { PatternSource } from "../code-language.ts";
import { parsePattern } from "./parse-pattern.ts";

/** The same pattern without free spacing, for languages that have none. */
export function removeFreeSpacing<Source extends PatternSource>(source: Source): Source {
  if (!source.flags.includes("x")) return source;
  let regex = "";
  let end = 0;
  for (const { type, string, position, ignoreToken } of parsePattern(source).tokens) {
    const isEscaped = /^\\[ #]$/.test(string);
    if (type !== "comment" && !(type === "text" && ignoreToken) && !isEscaped) continue;
    regex += source.regex.slice(end, position.start);
    end = position.end;
    if (isEscaped) regex += string.slice(1);
    // A number would take the digits behind the space for its own.
    else if (/\\(?:\d+|x[\da-f]?)$/i.test(regex) && /[\da-f]/i.test(source.regex.charAt(end))) {
      regex += "(?:)";
    }
  }
  return {
    ...source,
    regex: regex + source.regex.slice(end),
    flags: source.flags.replaceAll("x", ""),
  };
}
