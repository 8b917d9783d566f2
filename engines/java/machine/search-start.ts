import { UNBOUNDED } from "../pattern/node.ts";
import { ANY_SET, Operation as Op, type Program, type Start } from "../program/operations.ts";
import { Answer, type SetTable } from "../program/set-table.ts";
import { isHighSurrogate, isLineEnd, isLowSurrogate } from "../unicode/text.ts";

// As in `run-program.ts`, a local constant is quicker than an imported one.
const { INSIDE, OUTSIDE } = Answer;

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

/**
 * The set with which a pattern begins when it takes all characters of it that there are and gives none
 * back, as in `[a-z]+@`, or ANY_SET. A group could keep something from one attempt to the next.
 */
export function findFirstRun({ code, groupCount }: Program): number {
  const [, times, set, count, rest, sameSet, most] = code;
  const isRun = times === Op.SET_TIMES && count === 1 && rest === Op.SET_POSSESSIVE;
  return isRun && sameSet === set && most === UNBOUNDED && groupCount === 1 ? set! : ANY_SET;
}

/** Where to go on after a failure: behind the first run, since it would fail from each of its characters. */
export function skipRun({ text, program }: Searched, firstRun: number, start: number): number {
  let position = start;
  if (firstRun !== ANY_SET) {
    const { pages, bits } = program.table;
    while (position < text.length) {
      const unit = text[position]!;
      if (bits[pages[firstRun | (unit >> 8)]! | (unit & 255)] !== INSIDE) break;
      position++;
    }
  }
  return position === start ? start + 1 : position;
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
    case "set": {
      const { set } = start;
      const { pages, bits } = program.table;
      for (; position < text.length; position++) {
        const unit = text[position]!;
        if (bits[pages[set | (unit >> 8)]! | (unit & 255)] !== OUTSIDE) return position;
      }
      return nowhere;
    }
    case "assertion":
      if (position === 0) return 0;
      if (start.assertion === "textStart") return nowhere;
      // Behind a line's end; the match itself finds out whether a line begins there.
      while (position < text.length && !isLineEnd(text[position - 1]!)) position++;
      return position;
  }
}
