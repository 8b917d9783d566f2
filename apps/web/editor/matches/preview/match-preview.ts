import type { ChangeDesc, Text } from "@codemirror/state";
import type { MatchGroupIndex } from "../results/match-group-index.ts";
import type { MatchSpans } from "../results/match-spans.ts";
import { joinMatchSpans } from "./joined-match-spans.ts";
import type { LineReach } from "./line-reach.ts";
import { findNextLine, skipLines } from "./lines.ts";
import { LONGEST_PART } from "./longest-part.ts";

/** What helps to find the matches of a text that has changed. */
export interface KnownMatches {
  /** Over the text before it changed. */
  index: MatchGroupIndex;
  reach: LineReach | null;
  findMatches: (part: string) => Promise<MatchGroupIndex | null>;
}

/** Searched although the change cannot reach them: a match may go on over the first line breaks. */
const SPARE_LINES = 5;

/**
 * Finds where the matches of a text stand by searching only the lines around its changes; all others
 * stand where they stood in the text before. Gives null when too much would have to be searched.
 *
 * It finds the very matches that a search of the whole text would, because of where the searched part
 * begins and ends: at the start of a line, over whose line break no match goes on, and so far from the
 * changes and from the end of the part that a search on the other side cannot look at them.
 */
export async function previewMatches(
  { index, reach, findMatches }: KnownMatches,
  changes: ChangeDesc,
  doc: Text,
): Promise<MatchSpans | null> {
  if (!reach) return null;
  const change = getChangedRange(changes);
  const start = findStart(doc, change.from, reach, index);
  const limit = start + LONGEST_PART;
  const searchEnd = skipLines(doc, change.to, {
    count: reach.lines + 2 + SPARE_LINES,
    something: reach.stop,
    limit,
  });
  if (searchEnd > limit) return null;
  const found = await findMatches(doc.sliceString(start, searchEnd));
  if (!found) return null;

  /** How far what comes after the changes has moved. */
  const shift = changes.newLength - changes.length;
  const isWithinMatch = (pos: number) =>
    found.coversCharacter(pos - start - 1) || index.coversCharacter(pos - shift - 1);
  let end = findNextLine(doc, change.to);
  while (end < doc.length && isWithinMatch(end)) end = findNextLine(doc, end);
  // What a search from the line before sees must all have been there.
  const sightEnd = skipLines(doc, end, {
    count: reach.lines + 1,
    something: reach.stop,
    limit: searchEnd,
  });
  if (sightEnd > searchEnd) return null;

  const countBefore = index.countMatchesBefore(start);
  const countAfter = index.countMatchesBefore(end - shift);
  return joinMatchSpans([
    { spans: index, from: 0, shift: 0, matchShift: 0 },
    { spans: found, from: start, shift: start, matchShift: countBefore },
    {
      spans: index,
      // An empty match can stand at the very end, which was searched.
      from: end === doc.length ? Number.POSITIVE_INFINITY : end,
      shift,
      matchShift: countBefore + found.countMatchesBefore(end - start) - countAfter,
    },
  ]);
}

/** The part of the new text that holds all that changed. */
function getChangedRange(changes: ChangeDesc): { from: number; to: number } {
  let from = changes.newLength;
  let to = 0;
  changes.iterChangedRanges((_fromBefore, _toBefore, start, end) => {
    from = Math.min(from, start);
    to = Math.max(to, end);
  });
  return { from, to: Math.max(from, to) };
}

/**
 * The start of a line from which on the text is searched. At least one line stands before the change:
 * to some engines the end of a text is no start of a line, unless the text is empty.
 */
function findStart(
  doc: Text,
  changeStart: number,
  { lines, stop }: LineReach,
  index: MatchGroupIndex,
): number {
  let start = doc.lineAt(changeStart).from;
  let linesWithStop = 0;
  while (start > 0 && changeStart - start <= LONGEST_PART) {
    if (linesWithStop > lines && !index.coversCharacter(start - 1)) break;
    const previous = doc.lineAt(start - 1);
    if (stop.test(previous.text)) linesWithStop++;
    start = previous.from;
  }
  return start;
}
