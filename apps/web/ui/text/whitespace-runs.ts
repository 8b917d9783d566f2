/** The names of control characters by their code; BKSP is the one that differs from the ASCII table. */
const CONTROL_CHARACTER_NAMES: Readonly<Record<number, string>> = {
  0: "NUL",
  1: "SOH",
  2: "STX",
  3: "ETX",
  4: "EOT",
  5: "ENQ",
  6: "ACK",
  7: "BEL",
  8: "BKSP",
  9: "HT",
  10: "LF",
  11: "VT",
  12: "FF",
  13: "CR",
  27: "ESC",
};

/** What stands for an invisible character: its name, else its code point. */
export function getCharacterLabel(character: string): string {
  const code = character.charCodeAt(0);
  return CONTROL_CHARACTER_NAMES[code] ?? `U+${code.toString(16).toUpperCase().padStart(4, "0")}`;
}

/** Which characters are marked, and whether a text keeps its line breaks. */
export type WhitespaceMode = "standard" | "remove-newlines" | "only-remove-newlines";

export const LINE_BREAK_SIGN = "↵";

// Each marked run becomes an element: beyond this many pieces the page would crawl.
const MAX_PIECES = 1500;

const lineBreaks = /([\r\n])/;
/** Of the spaces only those that stand alone at the start or end of a line: the font shows the rest. */
const markedCharacters =
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what it looks for
  /(\t+|(?<![^\r\n]) (?! )|(?<! ) (?![^\r\n])|[\u0000-\u001f\u007f-\u009f\u00ad\u061c\u200b-\u200f\u2028\u2029\ufeff\ufff9-\ufffc])/;

/**
 * Cuts a text into plain pieces and runs to mark: the runs stand at the odd places. One piece
 * alone means that nothing is to be marked, be it that nothing is there or far too much.
 */
export function splitWhitespace(text: string, mode: WhitespaceMode): string[] {
  const pieces = text.split(mode === "only-remove-newlines" ? lineBreaks : markedCharacters);
  if (pieces.length > 1 && (pieces.length + 1) / 2 <= MAX_PIECES) return pieces;
  if (mode === "standard") return [text];
  return [text.replaceAll("\r", "CR").replaceAll("\n", LINE_BREAK_SIGN)];
}
