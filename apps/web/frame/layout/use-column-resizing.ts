/*
 * Turns the drag of a gutter into style properties on the column, and the heights that result into
 * stored proportions. The first `resize` of a drag measures the panels and sets up the rows; the
 * following ones change just the dragged size and ask for a delayed save. `draggedGutter` marks a
 * drag in progress, and without it nothing is saved, so a drag must be saved before it is cleared.
 */
import { type RefObject, useMemo, useRef } from "react";
import { useDebounced } from "../../page/index.ts";
import { type PanelGroup, panelSizesChanged, useAppStore } from "../../store/index.ts";
import type { ResizeBounds } from "../../ui/index.ts";
import { getDragTracks, getWeights, type MeasuredPanel } from "./panel-tracks.ts";

/** How long a drag may pause before the sizes are kept, in milliseconds. */
const SAVE_DELAY = 200;

/**
 * `clearDrag` removes exactly these, so a property newly set during a drag belongs in here too, or
 * it outlives the drag.
 */
const dragProperties = ["--drag-rows", "--drag-pair-height", "--drag-minimum", "--drag-size"];

/** Resizes the panels beside a gutter. Gutters are counted from 0, by the panel before them. */
export interface ColumnResizing {
  /** For the element whose children the panels are. */
  column: RefObject<HTMLDivElement | null>;
  getBounds: (gutter: number) => ResizeBounds;
  /** Gives the panel before the gutter a height in CSS pixels. */
  resize: (gutter: number, height: number) => void;
  endResize: () => void;
  reset: (gutter: number) => void;
}

/**
 * Gutters carry no panel key and are skipped, which makes the index of a panel here equal to the
 * number of the gutter after it.
 */
function measurePanels(column: HTMLElement): MeasuredPanel[] {
  return Array.from(column.children).flatMap((child) => {
    const key = child.getAttribute("data-panel-key");
    return key === null ? [] : [[key, child.getBoundingClientRect().height] as const];
  });
}

/**
 * While a gutter is dragged only the column's style changes, and its style sheet keeps the panels
 * within their limits. The store hears of the sizes at pauses and at the end.
 */
export function useColumnResizing(sizeKey: PanelGroup, fitFirstPanel: boolean): ColumnResizing {
  const store = useAppStore();
  const column = useRef<HTMLDivElement>(null);
  const draggedGutter = useRef<number | null>(null);

  function savePanelSizes(): void {
    const element = column.current;
    const height = element?.getBoundingClientRect().height;
    if (!element || !height || draggedGutter.current === null) return;
    // Read at the time of saving, so weights of panels that aren't in the column now are carried
    // over.
    const weights = store.getState().view.panelSizes[sizeKey];
    const panels = measurePanels(element);
    const [first] = panels;
    const proportions = {
      ...weights,
      ...getWeights(fitFirstPanel ? panels.slice(1) : panels, weights),
    };
    // A fitted first panel is stored as a share of the column, not as a weight: 150 of 600 pixels
    // give 0.25. Dragging another gutter stores no new size for it, so one without a size goes on
    // following its content.
    if (fitFirstPanel && first && draggedGutter.current === 0) {
      proportions[first[0]] = first[1] / height;
    }
    store.dispatch(panelSizesChanged({ key: sizeKey, proportions }));
  }
  const save = useDebounced(savePanelSizes, SAVE_DELAY, "flush", [store, sizeKey, fitFirstPanel]);

  return useMemo(() => {
    function getBounds(gutter: number): ResizeBounds {
      const panels = column.current ? measurePanels(column.current) : [];
      // With heights of 100, 200 and 300, gutter 1 gets a maximum of 500 and a value of 200.
      // Without a column all are 0.
      const [before = 0, after = 0] = panels.slice(gutter, gutter + 2).map(([, height]) => height);
      return { min: 0, max: before + after, value: before };
    }

    function beginDrag(element: HTMLElement, gutter: number): void {
      const isFitted = fitFirstPanel && gutter === 0;
      const { style } = element;
      style.setProperty("--drag-pair-height", `${getBounds(gutter).max}px`);
      style.setProperty(
        "--drag-minimum",
        isFitted ? "var(--content-min-height, 0px)" : "var(--panel-minimum)",
      );
      // Comes after the pair is measured, because from here on the rows depend on the drag
      // properties.
      style.setProperty("--drag-rows", getDragTracks(measurePanels(element), gutter));
      draggedGutter.current = gutter;
    }

    function clearDrag(): void {
      draggedGutter.current = null;
      for (const name of dragProperties) column.current?.style.removeProperty(name);
    }

    function resize(gutter: number, height: number): void {
      const element = column.current;
      if (!element?.clientHeight) return;
      if (draggedGutter.current === null) beginDrag(element, gutter);
      element.style.setProperty("--drag-size", `${height}px`);
      save();
    }

    function endResize(): void {
      // Must come before `clearDrag`: saving needs the dragged gutter, and measures the heights
      // that the drag properties produce.
      save.flush();
      clearDrag();
    }

    function reset(gutter: number): void {
      // A pending save would otherwise write the dragged sizes.
      save.cancel();
      clearDrag();
      // Below a fitted first panel, the two neighbours are evened out by a drag made in code: 200
      // and 300 pixels become 250 each, within the limits of the style sheet.
      if (fitFirstPanel && gutter > 0) {
        resize(gutter, getBounds(gutter).max / 2);
        endResize();
        return;
      }
      const panels = column.current ? measurePanels(column.current) : [];
      // Gutter 0 of a fitted column gives the first panel back to its content. In other columns
      // each gutter resets all panels, which then count as 1.
      const forgotten = (fitFirstPanel ? panels.slice(0, 1) : panels).map(([key]) => key);
      const stored = Object.entries(store.getState().view.panelSizes[sizeKey]);
      const proportions = Object.fromEntries(stored.filter(([key]) => !forgotten.includes(key)));
      store.dispatch(panelSizesChanged({ key: sizeKey, proportions }));
    }

    return { column, getBounds, resize, endResize, reset };
  }, [store, sizeKey, fitFirstPanel, save]);
}
