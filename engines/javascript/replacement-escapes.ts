/** Puts a backslash before every single quote that has none of its own. */
export function escapeUnescapedQuotes(text: string): string {
  return text.replace(/\\[\s\S]|'/g, (part) => (part === "'" ? "\\'" : part));
}

// The group takes what a string literal may hold after a backslash; without it the text is invalid.
const escapeSequence =
  /\\(?:(u\{[\da-fA-F]+\}|u[\da-fA-F]{4}|x[\da-fA-F]{2}|0(?!\d)|\r\n|[^\dux])|[\s\S]?)/g;

/** What an escaped character denotes; any other one denotes itself. */
const escapedCharacters: Record<string, string> = {
  "0": "\0",
  b: "\b",
  f: "\f",
  n: "\n",
  r: "\r",
  t: "\t",
  v: "\v",
  "\n": "",
  "\r": "",
  "\r\n": "",
  "\u2028": "",
  "\u2029": "",
};

/**
 * Reads a text as the body of a single-quoted string literal in strict code. Throws where such a
 * literal would be invalid, but lets a line break stand for itself, as the field for replacements has several lines.
 */
export function unescapeReplacement(text: string): string {
  return text.replace(escapeSequence, (sequence: string, escaped?: string) => {
    if (escaped === undefined) {
      throw new Error(`Invalid escape sequence "${sequence}" in the replacement`);
    }
    if (!/^[ux]/.test(escaped)) return escapedCharacters[escaped] ?? escaped;
    const codePoint = Number.parseInt(escaped.replace(/[ux{}]/g, ""), 16);
    if (codePoint > 0x10ffff) {
      throw new Error(`Undefined Unicode code point "${sequence}" in the replacement`);
    }
    return String.fromCodePoint(codePoint);
  });
}
