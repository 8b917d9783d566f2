import type { Text } from "@codemirror/state";

/** The start of the line after the one in which a position stands, or the end of the text. */
export function findNextLine(doc: Text, pos: number): number {
  return Math.min(doc.lineAt(pos).to + 1, doc.length);
}

/** Goes on from a position until so many lines with a visible character have ended. */
export function skipVisibleLines(doc: Text, from: number, count: number): number {
  let pos = from;
  for (let left = count; left > 0 && pos < doc.length; pos = findNextLine(doc, pos)) {
    if (hasVisibleCharacter(doc.lineAt(pos).text)) left--;
  }
  return pos;
}

/** Whether a text has a character that is no blank in any flavour. */
export function hasVisibleCharacter(text: string): boolean {
  return /[!-~]/.test(text);
}
