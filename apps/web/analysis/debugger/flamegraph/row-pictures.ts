import { findFirst, findFirstBlockEndingAfter, getRow } from "../trace/trace-navigation.ts";
import type { TraceView } from "../trace/trace-view.ts";
import type { EventWindow } from "./event-window.ts";
import type { FlamegraphTheme } from "./flamegraph-theme.ts";
import { createPixelColumns } from "./pixel-columns.ts";

/** What a row shows of the events in sight. */
export interface RowPicture {
  /** The blocks that are wide enough to be boxes. */
  boxes: number[];
  /** All others; null when there are none. */
  image: OffscreenCanvas | null;
}

export type RowPictures = ReturnType<typeof createRowPictures>;

/** Sorts the blocks in sight row by row. A row is kept, since only the selection changes from step to step. */
export function createRowPictures(
  view: TraceView,
  theme: FlamegraphTheme,
  events: EventWindow,
  width: number,
) {
  const { start, end, outcome } = view.blocks;
  const scale = width / (events.end - events.start);
  const kept = new Map<number, RowPicture>();

  function createPicture(row: Int32Array): RowPicture {
    const boxes: number[] = [];
    const columns = createPixelColumns(width, theme.fills);
    for (let at = findFirstBlockEndingAfter(view, row, events.start); at < row.length; at++) {
      const block = row[at]!;
      if (start[block]! >= events.end) break;
      const left = (start[block]! - events.start) * scale;
      const right = (end[block]! - events.start) * scale;
      if (right - left < theme.padding) columns.add(left, right, outcome[block]!);
      else boxes.push(block);
    }
    return { boxes, image: columns.toImage() };
  }

  return {
    getRowPicture(depth: number): RowPicture {
      let picture = kept.get(depth);
      if (!picture) {
        picture = createPicture(getRow(view, depth));
        kept.set(depth, picture);
      }
      return picture;
    },
    /** The same for some blocks alone, `to` exclusive. */
    createPartPicture(depth: number, from: number, to: number): RowPicture {
      const row = getRow(view, depth);
      const findPlace = (block: number) => findFirst(row.length, (place) => row[place]! >= block);
      return createPicture(row.subarray(findPlace(from), findPlace(to)));
    },
  };
}
