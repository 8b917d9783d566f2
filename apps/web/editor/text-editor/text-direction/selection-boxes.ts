/*
 * Draws the selection as a layer of rectangles below the text. For each selected line in the
 * visible ranges, the boxes of its characters are measured in the window, sorted into visual rows,
 * joined where they can be, and moved into the coordinates of the scrolled content. A selected
 * line break shows as the free space after the text.
 */
import type { Line } from "@codemirror/state";
import { Direction, EditorView, layer, RectangleMarker } from "@codemirror/view";
import styles from "./selection-boxes.module.css";
import { getTextBoxes, joinStretches, type Stretch } from "./text-boxes.ts";

interface Range {
  from: number;
  to: number;
}

/** The free space after the text of a line, which stands for its line break. */
function findSpaceAfterLine(view: EditorView, line: Line): DOMRect | null {
  const lastLetter = view.coordsAtPos(line.to, -1);
  if (!lastLetter) return null;
  const { top, bottom } = lastLetter;
  const start = Math.max(line.from, view.viewport.from);
  // Keeps the boxes that reach below the middle of the last letter, which are those of the last
  // row when the line wraps. An empty line has no text boxes, so the place of its end serves
  // instead.
  const lastRow = (line.length > 0 ? getTextBoxes(view, start, line.to) : [lastLetter]).filter(
    (box) => box.bottom > (top + bottom) / 2,
  );
  const row = view.contentDOM.querySelector(".cm-line") ?? view.contentDOM;
  const sides = row.getBoundingClientRect();
  const { paddingLeft, paddingRight } = getComputedStyle(row);
  const runsFromRight = view.textDirectionAt(line.from) === Direction.RTL;
  // The space lies where the line runs to: left of the leftmost box if it runs from the right,
  // otherwise right of the rightmost one.
  const from = runsFromRight
    ? sides.left + Number.parseFloat(paddingLeft)
    : Math.max(...lastRow.map(({ right }) => right));
  const to = runsFromRight
    ? Math.min(...lastRow.map(({ left }) => left))
    : sides.right - Number.parseFloat(paddingRight);
  return new DOMRect(from, top, to - from, bottom - top);
}

/** What of a line is selected, as boxes in the window. */
function findSelectedBoxes(view: EditorView, line: Line, { from, to }: Range): DOMRect[] {
  const start = Math.max(from, line.from);
  const end = Math.min(to, line.to);
  const boxes = start < end ? getTextBoxes(view, start, end) : [];
  // A range that ends exactly at the end of the line does not include the break and gets no space.
  const space = to > line.to && findSpaceAfterLine(view, line);
  return space ? [...boxes, space] : boxes;
}

function drawLine(view: EditorView, line: Line, range: Range): RectangleMarker[] {
  const { scrollDOM, documentTop, defaultLineHeight: height } = view;
  const lineTop = documentTop + view.lineBlockAt(line.from).top;
  const rows = new Map<number, Stretch[]>();
  for (const box of findSelectedBoxes(view, line, range)) {
    // Sorted by their middle, so boxes of unequal height share a row: at a line height of 20, a
    // box from 21 to 39 below the top of the line has its middle at 30 and falls into row 1.
    const row = Math.floor(((box.top + box.bottom) / 2 - lineTop) / height);
    rows.set(row, [...(rows.get(row) ?? []), box]);
  }
  const scroller = scrollDOM.getBoundingClientRect();
  // With the scroller at 100 and scrolled by 30, this is 70, and a box at 150 in the window is
  // drawn at 80.
  const x = scroller.left - scrollDOM.scrollLeft;
  const y = scroller.top - scrollDOM.scrollTop;
  return [...rows].flatMap(([row, boxes]) =>
    joinStretches(boxes).map(
      ({ left, right }) =>
        new RectangleMarker(
          styles.box!,
          left - x,
          lineTop + row * height - y,
          right - left,
          height,
        ),
    ),
  );
}

function drawSelection(view: EditorView): RectangleMarker[] {
  const { state, visibleRanges } = view;
  const markers: RectangleMarker[] = [];
  for (const selected of state.selection.ranges.filter(({ empty }) => !empty)) {
    for (const visible of visibleRanges) {
      const from = Math.max(selected.from, visible.from);
      // One position more, for the line break at the end of what is visible.
      const to = Math.min(selected.to, visible.to + 1);
      for (let pos = from; pos < to; ) {
        const line = state.doc.lineAt(pos);
        markers.push(...drawLine(view, line, { from, to }));
        pos = line.to + 1;
      }
    }
  }
  return markers;
}

/**
 * Draws a selection where its characters stand. The editor's own boxes end at the first letters on the
 * screen that come after the selected ones in the text.
 */
export const selectionBoxes = [
  EditorView.editorAttributes.of({ class: styles.mixed! }),
  layer({
    above: false,
    update: ({ docChanged, selectionSet, viewportChanged }) =>
      docChanged || selectionSet || viewportChanged,
    markers: drawSelection,
  }),
];
