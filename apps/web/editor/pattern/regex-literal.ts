import type { RegexFlavor } from "@sievelab/regex-parser";
import type { RegexData } from "@sievelab/schemas";
import { getAvailableFlags, getDelimiterPair, getFlavorInfo } from "../../engines/index.ts";

/** What a pasted literal consists of. */
export interface RegexPaste {
  delimiter: string;
  /** As pasted: possibly some that exclude each other. Null for a mere string, which says nothing of them. */
  flags: string | null;
  regex: string;
  /** It was a substitution, written like those of line editors: s/pattern/replacement/. */
  isSub: boolean;
  /** The replacement; empty unless `isSub`. */
  substText: string;
}

/** Writes a pattern as it stands in code. */
export function writeRegexLiteral({ regex, flavor, delimiter, flags }: RegexData): string {
  const [opening, closing] = getDelimiterPair(flavor, delimiter);
  // A comment can hold the delimiter as it is, and in code the pattern would end there.
  const body =
    flavor === "dotnet" && closing === '"'
      ? regex.replace(/""?/g, '""')
      : regex.replace(/\\?./gs, (part) => (part === closing ? `\\${part}` : part));
  return opening + body + closing + flags;
}

/** Takes a pattern apart that was written with its delimiters; null when the text is none. */
export function readRegexLiteral(text: string, flavor: RegexFlavor): RegexPaste | null {
  const flagLetters = [...getAvailableFlags(flavor)].join("");
  // One quote also stands at both ends of what is in three quotes, so the longest goes first.
  const delimiters = [...getFlavorInfo(flavor).delimiters].sort((a, b) => b.length - a.length);
  for (const delimiter of delimiters) {
    // As the flavour's language writes it, which is what the copy button gives, or bare.
    const written = getDelimiterPair(flavor, delimiter);
    for (const [opening, closing] of [written, [delimiter, delimiter] as const]) {
      const literal = new RegExp(
        `^\\s*([sm]?)${escapeRegex(opening)}([^]+)${escapeRegex(closing)}([${flagLetters}]*)\\s*$`,
      );
      const [, prefix, body = "", flags = ""] = literal.exec(text) ?? [];
      if (prefix === undefined) continue;
      const separator = findSubstitutionSeparator(body, delimiter);
      if (prefix !== "s") {
        // Within a string its quote is escaped: "([^"]*)" is a pattern for a text in quotes.
        if (separator !== -1 && opening === delimiter && /^["'`]$/.test(delimiter)) return null;
        const isString = /["'`]#*$/.test(closing);
        return {
          delimiter,
          flags: isString && flags === "" ? null : flags,
          regex: body,
          isSub: false,
          substText: "",
        };
      }
      if (separator === -1) return null;
      const substText = body.slice(separator + delimiter.length);
      return { delimiter, flags, regex: body.slice(0, separator), isSub: true, substText };
    }
  }
  return null;
}

/** Where the pattern of a substitution ends: at the last delimiter that no backslash escapes. */
function findSubstitutionSeparator(body: string, delimiter: string): number {
  let index = body.lastIndexOf(delimiter);
  while (index > 0 && isEscaped(body, index)) index = body.lastIndexOf(delimiter, index - 1);
  return index;
}

function isEscaped(text: string, index: number): boolean {
  let start = index;
  while (text[start - 1] === "\\") start--;
  return (index - start) % 2 === 1;
}

function escapeRegex(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|/]/g, "\\$&");
}
