import type { ParseResult } from "@sievelab/regex-parser";

/** The same pattern without free spacing, for languages that have none, or only where the pattern asks for it. */
export function removeFreeSpacing({ source, state, tokens }: ParseResult): string {
  const asksForIt = /\(\?\^?[a-z]*x/.test(source);
  if (!state.flags.initial.includes("x") && !asksForIt) return source;
  let regex = "";
  let end = 0;
  for (const { type, string, position, ignoreToken } of tokens) {
    const isEscaped = !asksForIt && /^\\[ #]$/.test(string);
    const isSpace = type === "text" && ignoreToken && /^\s/.test(string);
    if (type !== "comment" && !isSpace && !isEscaped) continue;
    regex += source.slice(end, position.start);
    end = position.end;
    if (isEscaped) regex += string.slice(1);
    // A number would take the digits behind the space for its own.
    else if (/\\(?:\d+|x[\da-f]?)$/i.test(regex) && /[\da-f]/i.test(source.charAt(end))) {
      regex += "(?:)";
    }
  }
  return regex + source.slice(end);
}
