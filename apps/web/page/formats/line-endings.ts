/** The three kinds of line breaks; the first two end lines by "\n", the last by "\r" alone. */
export type LineEnding = "LF" | "CRLF" | "CR";

/** What an editor does with line breaks: keep those of the text, or write all of them one way. */
export type LineEndingMode = "auto" | LineEnding;

export const lineBreaks: Readonly<Record<LineEnding, string>> = {
  LF: "\n",
  CRLF: "\r\n",
  CR: "\r",
};

/** A change of a text, with positions in UTF-16 code units. */
export interface TextChange {
  from: number;
  to: number;
  insert: string;
}

const anyLineBreak = /\r\n|\r|\n/;
const allLineBreaks = /\r\n|\r|\n/g;

/** The kind of the first line break, or null when there is none. */
export function detectLineEnding(text: string): LineEnding | null {
  switch (anyLineBreak.exec(text)?.[0]) {
    case "\r\n":
      return "CRLF";
    case "\r":
      return "CR";
    case "\n":
      return "LF";
    default:
      return null;
  }
}

/** Gives what makes of a text that comes in what the user wants. */
export const createLineEndingConverter = (mode: LineEndingMode) => (text: string) =>
  mode === "auto" ? text : convertLineEndings(text, mode);

/**
 * The text with all line breaks of one kind. The breaks that had to change are added to `changes`,
 * at their places in the old text plus `offset`.
 */
export function convertLineEndings(
  text: string,
  target: LineEnding,
  changes?: TextChange[],
  offset = 0,
): string {
  const insert = lineBreaks[target];
  return text.replace(allLineBreaks, (found, index: number) => {
    const from = offset + index;
    if (found !== insert) changes?.push({ from, to: from + found.length, insert });
    return insert;
  });
}
