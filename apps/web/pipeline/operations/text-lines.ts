import type { TextMetrics } from "../../store/pipeline/index.ts";

/** A line as it stands in a text. */
export interface TextLine {
  text: string;
  /** The break that ends the line: CR LF, a lone CR or a lone LF; nothing after the last line. */
  separator: string;
}

/** Cuts a text at its line breaks. There is no empty line after a break that ends the text. */
export function splitLines(text: string): TextLine[] {
  const lines: TextLine[] = [];
  forEachLine(text, (start, end, next) => {
    lines.push({ text: text.slice(start, end), separator: text.slice(end, next) });
  });
  return lines;
}

/** Counts the lines and the characters of a text. */
export function measureText(text: string): TextMetrics {
  let lines = 0;
  forEachLine(text, () => {
    lines += 1;
  });
  return { lines, characters: text.length };
}

/** Gives where each line begins, where its text ends and where the next line begins. */
function forEachLine(
  text: string,
  visit: (start: number, end: number, next: number) => void,
): void {
  // A search for each sign goes over the text once, much faster than one that looks for both.
  const find = (sign: string, from: number) => {
    const index = text.indexOf(sign, from);
    return index === -1 ? text.length : index;
  };
  let return_ = find("\r", 0);
  let feed = find("\n", 0);
  for (let start = 0; start < text.length; ) {
    if (return_ < start) return_ = find("\r", start);
    if (feed < start) feed = find("\n", start);
    const end = Math.min(return_, feed);
    const isPair = feed === return_ + 1;
    const next = Math.min(end + (isPair ? 2 : 1), text.length);
    visit(start, end, next);
    start = next;
  }
}

/**
 * Writes a text whose lines were changed, moved or left out. `original` are those that it had: a line
 * that had no break gets that of the first one when others follow it.
 */
export function replaceLines(
  input: string,
  original: readonly TextLine[],
  lines: readonly TextLine[],
): string {
  const { length } = original;
  if (lines.length === length && lines.every((line, index) => line === original[index]))
    return input;
  const usualSeparator = getUsualSeparator(original);
  const parts: string[] = [];
  let before = "";
  for (const [index, { text, separator }] of lines.entries()) {
    const isLast = index === lines.length - 1;
    const ending = separator || (isLast ? "" : usualSeparator);
    // Behind a lone CR the LF of an empty line would be read as part of that break.
    if (text === "" && ending === "\n" && before === "\r") parts.push("\n");
    parts.push(text, ending);
    before = ending;
  }
  return parts.join("");
}

/** The break that a line gets which has none. */
export function getUsualSeparator([first]: readonly TextLine[]): string {
  return first?.separator || "\n";
}
