/*
 * Holds what the chart shows: the window of events in sight, the scroll offset and the kind of
 * label, while the selection itself lives in the debugger context. Steps, shortcuts and clicks on
 * blocks all end in `select`, which reports the selection and then moves window and rows until the
 * block can be seen. Zooming and dragging run the other way through `showEvents`, which moves the
 * window first and drops a selection that has left it. The chart below draws from this state and
 * reports back every change the pointer asks for.
 */
import { t } from "@sievelab/translations";
import { useCallback, useEffect, useMemo, useRef, useState } from "react";
import { useNumberFormat } from "../../../page/index.ts";
import { Button, SegmentedControl } from "../../../ui/index.ts";
import { useDebugger } from "../debugger-context.ts";
import {
  findDeepestBlockAt,
  getFirstLeaf,
  getTraceNavigationTargets,
  type TraceSelection,
} from "../trace/trace-navigation.ts";
import { createBlockLabels, type LabelMode } from "./block-labels.ts";
import { type EventWindow, fitWindow, NARROWEST_WINDOW, revealInWindow } from "./event-window.ts";
import styles from "./flamegraph.module.css";
import { FlamegraphChart } from "./flamegraph-chart.tsx";
import { TraceSummaryBar } from "./trace-summary-bar.tsx";
import { TraceToolbar } from "./trace-toolbar.tsx";
import { useChartMeasures } from "./use-chart-measures.ts";
import { useTraceShortcuts } from "./use-trace-shortcuts.ts";

/** The trace as a chart: time runs to the right, what lies within an operation hangs beneath it. */
export function ExecutionFlamegraph() {
  const { request, trace, view, selection, selectedBlock, onSelect } = useDebugger();
  const { blocks, eventCount } = view;
  const formatNumber = useNumberFormat();
  const host = useRef<HTMLDivElement>(null);
  // The scrolling element within the chart. Code here writes to its `scrollTop`; the state of that
  // name only follows through `onScroll`.
  const rows = useRef<HTMLDivElement>(null);
  const measures = useChartMeasures(rows);
  const rowHeight = measures?.theme.rowHeight ?? 0;
  const [events, setEvents] = useState<EventWindow>({ start: 0, end: eventCount });
  const [scrollTop, setScrollTop] = useState(0);
  const [labelMode, setLabelMode] = useState<LabelMode>("pattern");
  const span = events.end - events.start;

  // The chart repaints when this object changes, so it must stay the same between renders that
  // change none of these values.
  const labels = useMemo(
    () => createBlockLabels({ trace, view, request, mode: labelMode, selectedBlock, formatNumber }),
    [trace, view, request, labelMode, selectedBlock, formatNumber],
  );
  // The window has fractions: one that starts at 12.7 still shows a part of event 12.
  const firstVisible = findDeepestBlockAt(view, Math.floor(events.start)) ?? 0;
  const targets = useMemo(
    () => getTraceNavigationTargets(view, selection, firstVisible),
    [view, selection, firstVisible],
  );

  // The keys work at once.
  useEffect(() => host.current?.focus({ preventScroll: true }), []);

  /** Shows other events. What has left the window is no longer what one looks at. */
  function showEvents(next: EventWindow) {
    setEvents(next);
    // Ends are exclusive, so a block over 10 to 20 is out once the window starts at 20.
    const isOut =
      selectedBlock && (selectedBlock.end <= next.start || selectedBlock.start >= next.end);
    if (isOut) onSelect(null);
  }

  /** Selects a block and brings it into sight. */
  const select = useCallback(
    (index: number, kind: TraceSelection["kind"]) => {
      onSelect({ index, kind });
      const block = { start: blocks.start[index]!, end: blocks.end[index]! };
      // Works on the latest window, so that it also sees the one `goToAttempt` has set just
      // before.
      setEvents((now) => revealInWindow(now, block, eventCount));
      host.current?.focus({ preventScroll: true });
      const scroller = rows.current!;
      const top = blocks.depth[index]! * rowHeight;
      // The offset at which the row just touches the lower edge. With rows of 30 in a height of
      // 300, depth 12 has its top at 360 and is in full sight for offsets from 90 to 360. For rows
      // near the top this is negative, which the browser takes as 0.
      const lowestTop = top + rowHeight - scroller.clientHeight;
      const isShown = top >= scroller.scrollTop && lowestTop <= scroller.scrollTop;
      if (!isShown) scroller.scrollTop = lowestTop;
    },
    [blocks, eventCount, onSelect, rowHeight],
  );

  /** Shows an attempt from its start to its end, with its first operation selected. */
  function goToAttempt(attempt: number) {
    const leaf = getFirstLeaf(view, attempt);
    const [start, end] = [blocks.start[attempt]!, blocks.end[attempt]!];
    setEvents(fitWindow(start, end - start, eventCount));
    // Leaves two rows above the operation in sight. This comes before `select`, which scrolls
    // again only if the row is still not in full sight.
    rows.current!.scrollTop = (blocks.depth[leaf]! - 2) * rowHeight;
    select(leaf, "event");
  }

  /** Zooms around what is in sight of the selected block, or around the middle. */
  function zoom(factor: number) {
    const start = Math.max(events.start, selectedBlock?.start ?? 0);
    const end = Math.min(events.end, selectedBlock?.end ?? eventCount);
    // Limited before the window is centred, as a start reckoned from a span that `fitWindow` then
    // changes would shift the middle. With 0 to 100 in sight and a block over 80 to 200, a factor
    // of 0.5 centres 50 events on 90, which gives 65 to 115.
    const newSpan = Math.min(Math.max(factor * span, NARROWEST_WINDOW), eventCount);
    showEvents(fitWindow((start + end - newSpan) / 2, newSpan, eventCount));
  }

  useTraceShortcuts(targets, select, { enabled: blocks.length > 1 });
  const canZoomOut = span < eventCount;
  return (
    <section className={styles.flamegraph} aria-label={t("Execution flamegraph")}>
      <div className={styles.toolbar}>
        <TraceToolbar
          targets={targets}
          canZoomIn={span > NARROWEST_WINDOW}
          canZoomOut={canZoomOut}
          onStep={(block) => select(block, "event")}
          onAttempt={goToAttempt}
          onZoom={zoom}
        />
        <Button
          variant="ghost"
          text={t("Reset zoom")}
          disabled={!canZoomOut && scrollTop === 0}
          onClick={() => {
            onSelect(null);
            setEvents({ start: 0, end: eventCount });
            // Scrolls the element itself; its scroll event then brings the state to 0, which
            // disables the button again.
            rows.current!.scrollTop = 0;
          }}
        />
        <SegmentedControl
          aria-label={t("Graph labels")}
          size="small"
          items={[
            { value: "pattern", label: t("Pattern") },
            { value: "input", label: t("Input") },
          ]}
          value={labelMode}
          onValueChange={setLabelMode}
        />
      </div>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset holds controls, this one a picture */}
      <div
        ref={host}
        className={styles.chart}
        role="group"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys walk through the blocks
        tabIndex={0}
        aria-label={t("Regex execution graph")}
        aria-description={t(
          "Arrow keys inspect blocks in the current attempt. Up selects the parent. Down selects the first child. Left and Right stay at the same depth. The Event controls follow the trace, including group results. Operation moves between regex operations, skipping group results. Both controls stop at each attempt result.",
        )}
      >
        <FlamegraphChart
          rows={rows}
          measures={measures}
          labels={labels}
          events={events}
          scrollTop={scrollTop}
          onEventsChange={showEvents}
          onScroll={setScrollTop}
          onSelect={(block) => select(block, "inspect")}
        />
      </div>
      <TraceSummaryBar />
    </section>
  );
}
