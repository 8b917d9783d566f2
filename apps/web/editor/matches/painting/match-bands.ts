import type { Piece } from "../../text-editor/index.ts";
import type { MatchSpans, PaintedGroup } from "../results/match-spans.ts";
import type { TextLayout, TextRow } from "./text-ruler.ts";

/** The part of a match group that lies on one row of text. */
export interface MatchBand extends Piece {
  group: PaintedGroup;
  /** Of its row. */
  top: number;
}

/** A match without a character of its own. */
export interface EmptyMatchMark {
  x: number;
  /** Of its row. */
  top: number;
}

export interface MatchDrawing {
  bands: MatchBand[];
  marks: EmptyMatchMark[];
}

/** Finds what has to be painted behind the rows of a layout. */
export function layOutMatches(spans: MatchSpans, layout: TextLayout): MatchDrawing {
  const drawing: MatchDrawing = { bands: [], marks: [] };
  for (const rows of groupAdjacentRows(layout.rows)) {
    // One position more, for the last line break and for an empty match at the end of the text.
    const end = rows.at(-1)!.to + 1;
    let first = 0;
    spans.forEachResolvedGroupSpan(rows[0]!.from, end, (group, from, to) => {
      // Empty groups come after all others, from the first row on again.
      if (rows[first]!.from > from) first = 0;
      while (first + 1 < rows.length && rows[first + 1]!.from <= from) first++;
      if (from === to) {
        const { top, getX } = rows[first]!;
        drawing.marks.push({ x: getX(from, 1), top });
        return;
      }
      for (let index = first; index < rows.length; index++) {
        const row = rows[index]!;
        if (index > first && row.from >= to) break;
        drawing.bands.push(...cutToRow(group, from, to, row, layout));
      }
    });
  }
  return drawing;
}

function cutToRow(
  group: PaintedGroup,
  from: number,
  to: number,
  { from: rowStart, to: rowEnd, top, getX, getPieces }: TextRow,
  layout: TextLayout,
): MatchBand[] {
  if (getPieces) return getPieces(from, to).map((piece) => ({ ...piece, group, top }));
  const runsOutLeft = from < rowStart;
  const runsOutRight = to > rowEnd;
  const left = runsOutLeft ? layout.left : getX(from, 1);
  const right = runsOutRight ? layout.right : getX(to, -1);
  return [{ group, left, right, top, runsOutLeft, runsOutRight }];
}

/** Rows that follow each other in the text, without a part between them that is not drawn. */
function groupAdjacentRows(rows: readonly TextRow[]): TextRow[][] {
  const runs: TextRow[][] = [];
  for (const row of rows) {
    const run = runs.at(-1);
    if (run && row.from <= run.at(-1)!.to + 1) run.push(row);
    else runs.push([row]);
  }
  return runs;
}
