import { presentableDiff } from "@codemirror/merge";
import { splitLines } from "../operations/text-lines.ts";
import { matchLines } from "./match-lines.ts";

/** How many unchanged lines stay in view on each side of a change. */
const MARGIN = 3;
/** Fewer unchanged lines are shown rather than counted. */
const SMALLEST_GAP = 4;
/** Nobody reads more changes; they would only take time and memory. */
const MOST_CHANGED_ROWS = 5000;
/** In UTF-16 code units. Of a longer line only the changes are given, and a little on each side. */
const LONGEST_LINE = 5000;
const LINE_MARGIN = 100;
/** In milliseconds. What takes longer to compare is told less finely. */
const LINE_TIME = 500;
/** Two lines that share less are marked as a whole. */
const LEAST_LIKENESS = 0.4;

/** A line that has changed, or that only its side has. */
export interface ChangedLine {
  /** From 1. */
  number: number;
  /** With the break that ends it; in a very long line "…" stands for what is left out. */
  text: string;
  /** What has changed in it, as pairs of start and end; null for all of it. */
  marks: number[] | null;
}

/** Two lines side by side, of which one can be missing. */
export interface ChangedRow {
  type: "changed";
  input: ChangedLine | null;
  output: ChangedLine | null;
}

/** Lines that are the same on both sides. Those far from every change are only counted at first. */
export interface UnchangedLines {
  type: "unchanged" | "collapsed";
  count: number;
  /** Of the first line, from 1. */
  inputNumber: number;
  outputNumber: number;
  /** Where they stand in the output, in UTF-16 code units. */
  start: number;
  end: number;
}

export interface TextComparison {
  parts: (ChangedRow | UnchangedLines)[];
  /** There are more changes than these. */
  isCut: boolean;
}

/** Lays two texts side by side, line by line. */
export function compareTexts(input: string, output: string): TextComparison {
  const inputLines = readLines(input);
  const outputLines = readLines(output);
  const places = matchLines(inputLines, outputLines);
  const allInputLines = new Set(inputLines);
  const allOutputLines = new Set(outputLines);
  const parts: TextComparison["parts"] = [];
  let changedRows = 0;
  let position = 0;
  let a = 0;
  let b = 0;

  function addUnchanged(type: UnchangedLines["type"], count: number) {
    if (count === 0) return;
    const start = position;
    const numbers = { inputNumber: a + 1, outputNumber: b + 1 };
    for (const end = b + count; b < end; a++, b++) position += outputLines[b]!.length;
    parts.push({ type, count, ...numbers, start, end: position });
  }

  while (a < inputLines.length || b < outputLines.length) {
    let count = 0;
    while (places[b + count] === a + count) count += 1;
    const before = a + b === 0 ? 0 : MARGIN;
    const after = a + count === inputLines.length && b + count === outputLines.length ? 0 : MARGIN;
    const gap = count - before - after;
    if (gap < SMALLEST_GAP) addUnchanged("unchanged", count);
    else {
      addUnchanged("unchanged", before);
      addUnchanged("collapsed", gap);
      addUnchanged("unchanged", after);
    }
    // From here on, up to the next line that both texts have.
    let endB = b;
    while (places[endB] === -1) position += outputLines[endB++]!.length;
    const endA = places[endB] ?? inputLines.length;
    const rows = Math.max(endA - a, endB - b);
    for (let row = 0; row < rows; row++) {
      if (changedRows++ === MOST_CHANGED_ROWS) return { parts, isCut: true };
      const input = a + row < endA ? readLine(inputLines, a + row) : null;
      const output = b + row < endB ? readLine(outputLines, b + row) : null;
      // A line that is there elsewhere has moved: it was not made out of the one beside it.
      const hasMoved =
        allOutputLines.has(inputLines[a + row]!) || allInputLines.has(outputLines[b + row]!);
      parts.push(
        shortenRow(hasMoved ? { type: "changed", input, output } : createChangedRow(input, output)),
      );
    }
    a = endA;
    b = endB;
  }
  return { parts, isCut: false };
}

const readLines = (text: string) => splitLines(text).map(({ text, separator }) => text + separator);

const readLine = (lines: readonly string[], index: number): ChangedLine => ({
  number: index + 1,
  text: lines[index]!,
  marks: null,
});

/** Finds what has changed within a line, unless nearly all of it has. */
function createChangedRow(input: ChangedLine | null, output: ChangedLine | null): ChangedRow {
  const type = "changed";
  if (!input || !output) return { type, input, output };
  const changes = presentableDiff(input.text, output.text, { scanLimit: 500, timeout: LINE_TIME });
  const sizes = changes.map(({ fromA, toA, fromB, toB }) => Math.max(toA - fromA, toB - fromB));
  const changed = sizes.reduce((sum, size) => sum + size, 0);
  const longest = Math.max(input.text.length, output.text.length);
  if (changed > longest * (1 - LEAST_LIKENESS)) return { type, input, output };
  return {
    type,
    input: { ...input, marks: changes.flatMap(({ fromA, toA }) => [fromA, toA]) },
    output: { ...output, marks: changes.flatMap(({ fromB, toB }) => [fromB, toB]) },
  };
}

function shortenRow(row: ChangedRow): ChangedRow {
  const { input, output } = row;
  const isLong = [input, output].some((line) => line && line.text.length > LONGEST_LINE);
  if (!isLong) return row;
  return { ...row, input: input && shortenLine(input), output: output && shortenLine(output) };
}

function shortenLine(line: ChangedLine): ChangedLine {
  const edges = [0, ...(line.marks ?? []), line.text.length];
  const last = edges.length - 2;
  const marks: number[] = [];
  let text = "";
  for (let index = 0; index <= last && text.length <= LONGEST_LINE; index++) {
    const piece = line.text.slice(edges[index], edges[index + 1]);
    const isChange = line.marks === null || index % 2 === 1;
    text += isChange ? piece : leaveOut(piece, index > 0, index < last);
    if (index < last) marks.push(Math.min(text.length, LONGEST_LINE));
  }
  if (text.length > LONGEST_LINE) text = `${text.slice(0, LONGEST_LINE)}…`;
  return { ...line, text, marks: line.marks && marks };
}

/** Keeps of an unchanged piece only what stands right beside a change. */
function leaveOut(text: string, isAfterChange: boolean, isBeforeChange: boolean): string {
  if (text.length <= 2 * LINE_MARGIN) return text;
  const start = isAfterChange ? text.slice(0, LINE_MARGIN) : "";
  const end = isBeforeChange ? text.slice(-LINE_MARGIN) : "";
  return `${start}…${end}`;
}
