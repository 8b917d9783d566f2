import type { Line } from "@codemirror/state";
import type { BlockInfo, EditorView } from "@codemirror/view";
import {
  findVisualRowBoundary,
  type GetPieces,
  mixedRowFacet,
  rightToLeft,
  type Stretch,
} from "../../text-editor/index.ts";

/*
 * All lengths here are pixels, and all places are counted from the top left corner of what an editor
 * scrolls.
 */

export interface Area {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** A row of text as it stands on the screen. */
export interface TextRow {
  from: number;
  /** The end of its text; a line break, if the row ends with one, comes after it. */
  to: number;
  top: number;
  /** Where a position stands; a side of -1 means the end of the character before it. */
  getX: (pos: number, side: -1 | 1) => number;
  /** For a row in which neighbours of the text may stand apart. */
  getPieces?: GetPieces | undefined;
}

export interface TextLayout {
  /** From top to bottom, without what the editor has not drawn. */
  rows: TextRow[];
  rowHeight: number;
  /** The sides between which text stands. */
  left: number;
  right: number;
  /** The free space at each side of the text. */
  padding: number;
}

/** What was measured of a line, in places counted from its start. */
interface MeasuredLine {
  /** Where its drawn parts begin on the screen. */
  drawnAt: string;
  /** The end of each row by its start; null for the last one, which ends with the line. */
  rowEnds: Map<number, number | null>;
  /** How far from the left side of the text a place is; those with side -1 have their bits turned. */
  carets: Map<number, number>;
  /** The same for ranges in which letters run from right to left. */
  stretches: Map<string, Stretch[]>;
}

/** Lines remembered at most. */
const CACHE_SIZE = 2000;

/**
 * Over how many characters a place is counted out. Their width is known to a hundredth of a pixel or two,
 * which in a long line adds up to whole characters.
 */
const LONGEST_COUNT = 64;

/** Characters that are equally wide in the code font, and stand in the order of the text. */
const plainText = /^[ -~]*$/;

/**
 * Tells where the text of an editor stands. The browser takes longer to say where one character is
 * than to paint a match. So most places are counted out, and those that had to be measured are kept
 * for as long as a line reads the same.
 */
export class TextRuler {
  readonly #view: EditorView;
  readonly #lines = new Map<string, MeasuredLine>();
  /** Where the scrolled content begins in the window. */
  #origin = { x: 0, y: 0 };
  #textLeft = 0;
  #textWidth = 0;
  /** What all that is kept depends on. */
  #measuredWith = "";

  constructor(view: EditorView) {
    this.#view = view;
  }

  /** Forgets what was measured; needed when the same text may look different. */
  reset(): void {
    this.#lines.clear();
  }

  /**
   * Finds the rows that touch an area. Only for the editor's measure phase, and so is all that it
   * returns.
   */
  measure(area: Area): TextLayout {
    const { scrollDOM, contentDOM, defaultLineHeight, defaultCharacterWidth } = this.#view;
    const scroller = scrollDOM.getBoundingClientRect();
    this.#origin = {
      x: scroller.left - scrollDOM.scrollLeft,
      y: scroller.top - scrollDOM.scrollTop,
    };
    const line = contentDOM.querySelector(".cm-line") ?? contentDOM;
    const { left, right } = line.getBoundingClientRect();
    const { paddingLeft, paddingRight } = getComputedStyle(line);
    const padding = Number.parseFloat(paddingRight);
    this.#textLeft = left + Number.parseFloat(paddingLeft) - this.#origin.x;
    const textRight = right - padding - this.#origin.x;
    this.#textWidth = textRight - this.#textLeft;

    // At another zoom, letters have another width, which the editor may not have noticed.
    const measuredWith = [
      this.#textWidth,
      defaultLineHeight,
      defaultCharacterWidth,
      devicePixelRatio,
    ].join(" ");
    if (measuredWith !== this.#measuredWith || this.#lines.size > CACHE_SIZE) this.reset();
    this.#measuredWith = measuredWith;
    return {
      rows: this.#findRows(area),
      rowHeight: defaultLineHeight,
      left: this.#textLeft,
      right: textRight,
      padding,
    };
  }

  #findRows(area: Area): TextRow[] {
    const rows: TextRow[] = [];
    const documentTop = this.#view.documentTop - this.#origin.y;
    for (const block of this.#view.viewportLineBlocks) {
      const top = documentTop + block.top;
      if (top + block.height > area.top && top < area.bottom) {
        rows.push(...this.#findRowsOfLine(block, top, area));
      }
    }
    return rows;
  }

  #findRowsOfLine({ from, height }: BlockInfo, top: number, area: Area): TextRow[] {
    const { state, lineWrapping, defaultLineHeight, visibleRanges } = this.#view;
    const line = state.doc.lineAt(from);
    const isWrapped = lineWrapping && height > 1.5 * defaultLineHeight;
    // Of a very long line the editor draws only what is near the visible part.
    const parts = visibleRanges
      .map((drawn) => ({
        start: Math.max(drawn.from, line.from),
        end: Math.min(drawn.to, line.to),
      }))
      .filter(({ start, end }) => start <= end);
    this.#forgetMovedLine(line, parts);
    return parts.flatMap(({ start, end }) =>
      isWrapped
        ? this.#findWrappedRows(line, start, end, top, area)
        : this.#createRow(line, start, end, top),
    );
  }

  /** The editor guesses how much room the parts take that it doesn't draw, and moves what follows them. */
  #forgetMovedLine(line: Line, parts: readonly { start: number }[]): void {
    const drawnAt = parts
      .filter(({ start }) => start > line.from)
      .map(({ start }) => {
        const left = this.#view.coordsAtPos(start, 1)?.left ?? 0;
        return `${start - line.from} ${Math.round(left - this.#origin.x)}`;
      })
      .join();
    const measured = this.#getMeasuredLine(line);
    if (measured.drawnAt === drawnAt) return;
    measured.drawnAt = drawnAt;
    measured.rowEnds.clear();
    measured.carets.clear();
    measured.stretches.clear();
  }

  #findWrappedRows(line: Line, start: number, end: number, lineTop: number, area: Area): TextRow[] {
    const rows: TextRow[] = [];
    const { defaultLineHeight } = this.#view;
    let from: number | null = start;
    let top = lineTop;
    if (start > line.from || lineTop + defaultLineHeight <= area.top) {
      from = findVisualRowBoundary({
        searchFrom: start,
        searchTo: end,
        boundary: "first",
        getValueAtPos: (pos) => this.#measureTop(pos),
        isVisible: (rowTop) => rowTop + defaultLineHeight > area.top,
        onMissingValue: () => "lower",
      });
      top = from === null ? area.bottom : (this.#measureTop(from) ?? area.bottom);
    }
    while (from !== null && top < area.bottom) {
      const next = this.#findNextRow(line, from, end);
      rows.push(this.#createRow(line, from, next ?? end, top));
      from = next;
      top += defaultLineHeight;
    }
    return rows;
  }

  /** Where the row after the one that starts at `from` starts, or null when there is none. */
  #findNextRow(line: Line, from: number, end: number): number | null {
    const { rowEnds } = this.#getMeasuredLine(line);
    const known = rowEnds.get(from - line.from);
    if (known !== undefined) return known && line.from + known;

    const { defaultLineHeight, defaultCharacterWidth } = this.#view;
    const rowMiddle = (this.#measureTop(from) ?? 0) + defaultLineHeight / 2;
    const isBelow = (pos: number) => (this.#measureTop(pos) ?? 0) > rowMiddle;
    // More characters than fit side by side are in a row only where some take no room.
    let reach = Math.ceil(this.#textWidth / defaultCharacterWidth) + 1;
    while (from + reach < end && !isBelow(from + reach)) reach *= 2;
    const next = findVisualRowBoundary({
      searchFrom: from + 1,
      searchTo: Math.min(from + reach, end),
      boundary: "first",
      getValueAtPos: isBelow,
      isVisible: (isBelowRow) => isBelowRow,
      onMissingValue: () => "lower",
    });
    rowEnds.set(from - line.from, next && next - line.from);
    return next;
  }

  #createRow(line: Line, from: number, to: number, top: number): TextRow {
    const { defaultCharacterWidth, lineWrapping } = this.#view;
    const text = line.text.slice(from - line.from, to - line.from);
    const measure = (pos: number, side: -1 | 1) => this.#measureX(line, pos, side);
    if (rightToLeft.test(text)) {
      const getPieces = this.#view.state.facet(mixedRowFacet)?.(this.#view, {
        line,
        from,
        to,
        left: this.#textLeft,
        right: this.#textLeft + this.#textWidth,
        origin: this.#origin.x,
        known: this.#getMeasuredLine(line).stretches,
      });
      return { from, to, top, getX: measure, getPieces };
    }

    // Without wrapping, a row that does not start its line follows a part that is not drawn.
    const startsAtSide = lineWrapping || from === line.from;
    const left = startsAtSide ? this.#textLeft : measure(from, 1);
    const isPlain = plainText.test(text);
    const getX = (pos: number, side: -1 | 1) => {
      const plainStart = isPlain ? from : from + findPlainRunStart(text, pos - from);
      const runStart = Math.max(plainStart, pos - ((pos - line.from) % LONGEST_COUNT));
      const runLeft = runStart === from ? left : measure(runStart, runStart === pos ? side : 1);
      return runLeft + (pos - runStart) * defaultCharacterWidth;
    };
    return { from, to, top, getX };
  }

  #measureTop(pos: number): number | null {
    const coords = this.#view.coordsAtPos(pos, 1) ?? this.#view.coordsAtPos(pos, -1);
    if (!coords) return null;
    // The letters stand in the middle of their row.
    const middle = (coords.top + coords.bottom) / 2;
    return middle - this.#view.defaultLineHeight / 2 - this.#origin.y;
  }

  #measureX(line: Line, pos: number, side: -1 | 1): number {
    const { carets } = this.#getMeasuredLine(line);
    const place = pos - line.from;
    const key = side === 1 ? place : ~place;
    let distance = carets.get(key);
    if (distance === undefined) {
      const coords = this.#view.coordsAtPos(pos, side);
      distance = coords ? coords.left - this.#origin.x - this.#textLeft : 0;
      carets.set(key, distance);
    }
    return this.#textLeft + distance;
  }

  #getMeasuredLine({ text }: Line): MeasuredLine {
    let measured = this.#lines.get(text);
    if (!measured) {
      measured = { drawnAt: "", rowEnds: new Map(), carets: new Map(), stretches: new Map() };
      this.#lines.set(text, measured);
    }
    return measured;
  }
}

/** Where the plain characters that end at a place of a text begin. */
function findPlainRunStart(text: string, place: number): number {
  let start = place;
  while (start > 0 && text[start - 1]! >= " " && text[start - 1]! <= "~") start--;
  return start;
}
