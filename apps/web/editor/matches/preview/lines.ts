import type { Text } from "@codemirror/state";

/** The start of the line after the one in which a position stands, or the end of the text. */
export function findNextLine(doc: Text, pos: number): number {
  return Math.min(doc.lineAt(pos).to + 1, doc.length);
}

/**
 * Goes on from a position until so many lines have ended in which something is found, or until `limit`
 * is passed.
 */
export function skipLines(
  doc: Text,
  from: number,
  { count, something, limit }: { count: number; something: RegExp; limit: number },
): number {
  const end = Math.min(doc.length, limit + 1);
  let pos = from;
  for (let left = count; left > 0 && pos < end; pos = findNextLine(doc, pos)) {
    if (something.test(doc.lineAt(pos).text)) left--;
  }
  return pos;
}
