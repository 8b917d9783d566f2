/*
 * Draws the trace on two canvases and turns the pointer's position into events and blocks. The
 * window, the scroll offset and the selection belong to the parent: a gesture calls back, new
 * props arrive, and the layout effects repaint. Only the hovered block is kept here. An empty
 * element as high as all rows gives the scroller its range, while the canvas keeps the size of the
 * visible part and is painted with the offset. Both pointer handlers first wait for
 * `followPointer` to tell a drag from a click, and only a click selects.
 */
import {
  type PointerEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { useNumberFormat } from "../../../page/index.ts";
import { useDebugger } from "../debugger-context.ts";
import {
  findDeepestBlockAt,
  findFirstBlockEndingAfter,
  getRow,
} from "../trace/trace-navigation.ts";
import type { BlockLabels } from "./block-labels.ts";
import { type EventWindow, fitWindow, zoomWindow } from "./event-window.ts";
import styles from "./flamegraph.module.css";
import { followPointer } from "./follow-pointer.ts";
import { paintBlocks } from "./paint-blocks.ts";
import { paintOverview } from "./paint-overview.ts";
import { createRowPictures } from "./row-pictures.ts";
import type { ChartMeasures } from "./use-chart-measures.ts";

interface FlamegraphChartProps {
  /** Scrolls through the rows. */
  rows: RefObject<HTMLDivElement | null>;
  /**
   * Null until the element has been measured; neither canvas is painted before that.
   */
  measures: ChartMeasures | null;
  labels: BlockLabels;
  events: EventWindow;
  /** In pixels. */
  scrollTop: number;
  /**
   * Gets windows that already lie within the trace, as each gesture passes through `fitWindow` or
   * `zoomWindow`.
   */
  onEventsChange: (events: EventWindow) => void;
  onScroll: (scrollTop: number) => void;
  /**
   * Takes a block only; to clear the selection, the chart calls the context itself.
   */
  onSelect: (block: number) => void;
}

/** The two pictures of the trace, with what the pointer can do in them. */
export function FlamegraphChart({
  rows,
  measures,
  labels,
  events,
  scrollTop,
  onEventsChange,
  onScroll,
  onSelect,
}: FlamegraphChartProps) {
  const debug = useDebugger();
  const { view, selection, selectedBlock } = debug;
  const { blocks, eventCount } = view;
  const formatNumber = useNumberFormat();
  const overview = useRef<HTMLCanvasElement>(null);
  const chart = useRef<HTMLCanvasElement>(null);
  const [hovered, setHovered] = useState<number | null>(null);
  const selected = selection?.index ?? null;
  const span = events.end - events.start;
  const { theme, width = 0, height = 0 } = measures ?? {};

  // Depends on neither scrolling, hovering nor selection, so those repaint with the same pictures.
  const pictures = useMemo(
    () => theme && createRowPictures(view, theme, events, width),
    [view, theme, events, width],
  );
  // A layout effect runs before the browser paints, so the canvas that `sizeCanvas` has emptied is
  // not seen blank.
  useLayoutEffect(() => {
    if (!theme || !pictures) return;
    const context = sizeCanvas(chart.current!, width, height);
    const place = { events, scrollTop, width, height };
    paintBlocks(context, { view, theme, rows: pictures, ...place, selected, hovered, labels });
  }, [view, theme, pictures, events, scrollTop, width, height, selected, hovered, labels]);

  // A plain number, so that the overview is repainted only when the start of the selection
  // changes.
  const selectedEvent = selectedBlock?.start ?? null;
  useLayoutEffect(() => {
    if (!theme) return;
    const context = sizeCanvas(overview.current!, width, theme.gridTop);
    paintOverview(context, { view, theme, events, width, selectedEvent, formatNumber });
  }, [view, theme, events, width, selectedEvent, formatNumber]);

  // Sees the latest window on each call, so the listener need not be attached anew whenever the
  // window changes.
  const zoomByWheel = useEffectEvent((event: WheelEvent) => {
    event.preventDefault();
    const box = rows.current!.getBoundingClientRect();
    const centre = events.start + ((event.clientX - box.left) / width) * span;
    // A delta of 200 doubles the span and -200 halves it; two steps of 100 multiply to the same as
    // one of 200. In a window of 100 to 300 on 800 pixels, a pointer at 200 is over event 150.
    // Doubling gives 50 to 450, where 150 is again a quarter of the way in.
    onEventsChange(zoomWindow(events, 2 ** (event.deltaY / 200), centre, eventCount));
  });
  // React's own listener is passive: it could not keep the rows from scrolling.
  useEffect(() => {
    const element = rows.current!;
    element.addEventListener("wheel", zoomByWheel, { passive: false });
    return () => element.removeEventListener("wheel", zoomByWheel);
  }, [rows]);

  /** The block under the pointer, if it is drawn as a box. */
  function findBlock({ clientX, clientY }: { clientX: number; clientY: number }): number | null {
    if (!theme) return null;
    const box = chart.current!.getBoundingClientRect();
    const event = events.start + ((clientX - box.left) / width) * span;
    const row = getRow(view, Math.floor((clientY - box.top + scrollTop) / theme.rowHeight));
    const block = row[findFirstBlockEndingAfter(view, row, event)];
    // There is no block when the pointer is past the last one of the row, below the rows, or in a
    // gap before the next block.
    if (block === undefined || blocks.start[block]! > event) return null;
    // With 1000 events on 500 pixels and a padding of 8, a block needs 16 events to count. The
    // selected one counts at any width, as `paintBlocks` gives it a box even when it is narrow.
    const isBox = ((blocks.end[block]! - blocks.start[block]!) / span) * width >= theme.padding;
    return isBox || block === selected ? block : null;
  }

  async function pressRows(press: PointerEvent<HTMLDivElement>) {
    // Taken before the wait, because React clears `currentTarget` once the handler has returned.
    const { currentTarget: element, nativeEvent } = press;
    // `clientWidth` leaves out the scroll bar, so a press beyond it is left to the browser.
    const isScrollbar = nativeEvent.offsetX > element.clientWidth;
    if (press.button !== 0 || isScrollbar) return;
    // The pointer's distance is counted from the press, so it must be applied to the offset and
    // window of that moment, not to the latest ones. Dragging 80 of 800 pixels to the right over a
    // span of 200 moves the start back by 20 events.
    const top = element.scrollTop;
    const hasMoved = await followPointer(press, (x, y) => {
      element.scrollTop = top - y;
      onEventsChange(fitWindow(events.start - (x / width) * span, span, eventCount));
    });
    const block = findBlock(press);
    if (hasMoved || block === null) return;
    // A click on the selected block clears the selection.
    if (block === selected) debug.onSelect(null);
    else onSelect(block);
  }

  async function pressOverview(press: PointerEvent<HTMLCanvasElement>) {
    if (press.button !== 0) return;
    const { left } = press.currentTarget.getBoundingClientRect();
    const at = ((press.clientX - left) / width) * eventCount;
    // The handle is turned from pixels into events: 6 of 800 pixels in a trace of 1600 events are
    // 12 events.
    const drag = createOverviewDrag(events, at, eventCount, (HANDLE_WIDTH / width) * eventCount);
    const hasMoved = await followPointer(press, (x) =>
      onEventsChange(drag(at + (x / width) * eventCount)),
    );
    if (hasMoved) return;
    // A press at the right edge gives `eventCount` itself, one past the last event, hence the
    // limit.
    const block = findDeepestBlockAt(view, Math.min(Math.max(0, Math.floor(at)), eventCount - 1));
    if (block === null) debug.onSelect(null);
    else onSelect(block);
  }

  // `rowStarts` has one entry more than there are rows.
  const rowCount = view.rowStarts.length - 1;
  return (
    <>
      <canvas ref={overview} className={styles.overview} onPointerDown={pressOverview} />
      <div className={styles.rows}>
        <canvas ref={chart} />
        {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys and buttons do the same */}
        <div
          ref={rows}
          className={styles.scroller}
          onScroll={({ currentTarget }) => onScroll(currentTarget.scrollTop)}
          onPointerDown={pressRows}
          onPointerMove={(event) => event.buttons === 0 && setHovered(findBlock(event))}
          onPointerLeave={() => setHovered(null)}
          onDoubleClick={(event) => {
            const block = findBlock(event);
            if (block === null) return;
            const [start, end] = [blocks.start[block]!, blocks.end[block]!];
            // A block of a single event still gets the narrowest window, which is two events wide.
            onEventsChange(fitWindow(start, end - start, eventCount));
          }}
        >
          {/* As high as all rows, so that the browser's own scroll bar leads through them. */}
          <div style={{ height: rowCount * (theme?.rowHeight ?? 0) }} />
        </div>
      </div>
    </>
  );
}

/** Of the edges of the window in the overview, in pixels. */
const HANDLE_WIDTH = 6;

/**
 * What a drag in the overview does: at an edge of the window it moves that edge, within it the whole
 * window, and elsewhere it draws a new one. Gives the window for the event that the pointer has reached.
 */
function createOverviewDrag(
  { start, end }: EventWindow,
  from: number,
  eventCount: number,
  handle: number,
): (to: number) => EventWindow {
  const span = end - start;
  // The pointer may cross the fixed edge. With 200 fixed, a drag to 150 gives 150 to 200 and one
  // to 250 gives 200 to 250.
  const stretch = (fixed: number) => (to: number) =>
    fitWindow(Math.min(fixed, to), Math.abs(to - fixed), eventCount);
  // Edges are tried before the inside, so a window narrower than its handles can still be
  // stretched, the left edge first.
  if (Math.abs(from - start) <= handle) return stretch(end);
  if (Math.abs(from - end) <= handle) return stretch(start);
  // A window over the whole trace has nowhere to move, so a drag within it draws a new one.
  const isInside = span < eventCount && from > start && from < end;
  return isInside ? (to) => fitWindow(start + to - from, span, eventCount) : stretch(from);
}

/** Gives a canvas one dot for each of the screen, and empties it. */
function sizeCanvas(
  canvas: HTMLCanvasElement,
  width: number,
  height: number,
): CanvasRenderingContext2D {
  // Setting the size also resets the context's state, so the scale below does not build up from
  // one painting to the next. At a ratio of 2, a width of 800 gets 1600 dots, and callers go on
  // drawing in units of the page.
  canvas.width = width * devicePixelRatio;
  canvas.height = height * devicePixelRatio;
  canvas.style.width = `${width}px`;
  canvas.style.height = `${height}px`;
  const context = canvas.getContext("2d")!;
  context.scale(devicePixelRatio, devicePixelRatio);
  return context;
}
