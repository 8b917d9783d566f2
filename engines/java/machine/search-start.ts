import type { Start } from "../program/operations.ts";
import { mayContain, type SetTable } from "../program/set-table.ts";
import { isHighSurrogate, isLineEnd, isLowSurrogate } from "../unicode/text.ts";

/** What a search needs to know to pass over places where no match can begin. */
export interface Searched {
  readonly string: string;
  /** The string's UTF-16 code units. */
  readonly text: Uint16Array;
  readonly program: {
    readonly start: Start;
    readonly table: SetTable;
    readonly skipsPairs: boolean;
  };
}

/**
 * The first place from a position on where a match can begin, or one behind the text's end. The search
 * as a whole began at `from`.
 */
export function nextStart(searched: Searched, position: number, from: number): number {
  const { text, program } = searched;
  let start = position;
  do {
    if (program.start.kind !== "anywhere") start = possibleStart(searched, program.start, start);
  } while (program.skipsPairs && start > from && isBetweenHalves(text, start) && ++start);
  return start;
}

function isBetweenHalves(text: Uint16Array, position: number): boolean {
  return isLowSurrogate(text[position]) && isHighSurrogate(text[position - 1]);
}

function possibleStart(
  { string, text, program }: Searched,
  start: Exclude<Start, { kind: "anywhere" }>,
  from: number,
): number {
  const nowhere = text.length + 1;
  let position = from;
  switch (start.kind) {
    case "text":
      position = string.indexOf(start.text, position);
      return position < 0 ? nowhere : position;
    case "set":
      while (position < text.length && !mayContain(program.table, start.set, text, position))
        position++;
      return position < text.length ? position : nowhere;
    case "assertion":
      if (position === 0) return 0;
      if (start.assertion === "textStart") return nowhere;
      // Behind a line's end; the match itself finds out whether a line begins there.
      while (position < text.length && !isLineEnd(text[position - 1]!)) position++;
      return position;
  }
}
