import type { Line } from "@codemirror/state";
import { Direction, type EditorView } from "@codemirror/view";
import { getTextBoxes, joinStretches, type Stretch } from "./text-boxes.ts";

/** A part of a range on its row. */
export interface Piece extends Stretch {
  /** The range goes on in another row, and so into the free space at this side of the text. */
  runsOutLeft: boolean;
  runsOutRight: boolean;
}

/** Gives the pieces in which a range stands on a row; the range may begin before it and end after it. */
export type GetPieces = (from: number, to: number) => Piece[];

export type MixedRowMeasure = (view: EditorView, place: RowPlace) => GetPieces;

export interface RowPlace {
  line: Line;
  from: number;
  to: number;
  /** The sides between which text stands. */
  left: number;
  right: number;
  /** What the sides are counted from, in the window. */
  origin: number;
  /** What was measured of the line before, counted from the left side. */
  known: Map<string, Stretch[]>;
}

/** Measures a row in which neighbours of the text may stand apart. */
export const measureMixedRow: MixedRowMeasure = (view, place) => {
  const { line, from, to, left, right, origin, known } = place;
  const runsFromRight = view.textDirectionAt(line.from) === Direction.RTL;

  const measure = (start: number, end: number): Stretch[] => {
    const key = `${start - line.from} ${end - line.from}`;
    let stretches = known.get(key);
    if (!stretches) {
      const side = origin + left;
      stretches = joinStretches(getTextBoxes(view, start, end)).map((stretch) => ({
        left: stretch.left - side,
        right: stretch.right - side,
      }));
      known.set(key, stretches);
    }
    return stretches.map((stretch) => ({ left: left + stretch.left, right: left + stretch.right }));
  };

  const findStretches = (start: number, end: number): Stretch[] => {
    const stretches = start < to ? measure(start, Math.min(end, to)) : [];
    if (end <= to) return stretches;
    // The free space after the text belongs to what goes on.
    const text = from < to ? measure(from, to) : [];
    const space = runsFromRight
      ? { left, right: text[0]?.left ?? right }
      : { left: text.at(-1)?.right ?? left, right };
    return joinStretches([...stretches, space]);
  };

  return (start, end) => {
    const [before, after] = runsFromRight ? [end > to, start < from] : [start < from, end > to];
    return findStretches(Math.max(start, from), end).map((stretch) => ({
      ...stretch,
      runsOutLeft: before && stretch.left <= left,
      runsOutRight: after && stretch.right >= right,
    }));
  };
};
