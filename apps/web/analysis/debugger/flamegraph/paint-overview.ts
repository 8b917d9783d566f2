/*
 * Paints the head of the flamegraph in two parts that use different horizontal scales. The strip
 * on top spreads the whole trace over the width, mixes the blocks of row 0 into pixel columns and
 * lays the window and the selection over them. The scale beneath spreads just the events of the
 * window, so its ticks don't line up with the strip. Both share one context, which is cleared down
 * to gridTop first.
 */
import { getTicks } from "../../../ui/charts/index.ts";
import { getRow } from "../trace/trace-navigation.ts";
import type { FlamegraphScene } from "./paint-blocks.ts";
import { createPixelColumns, paintColumns } from "./pixel-columns.ts";

interface OverviewScene extends Pick<FlamegraphScene, "view" | "theme" | "events" | "width"> {
  /** The first event of the selected block. */
  selectedEvent: number | null;
  formatNumber: (value: number) => string;
}

/** Draws all attempts as a strip, with the window on it, and the scale of the events in sight beneath. */
export function paintOverview(context: CanvasRenderingContext2D, scene: OverviewScene): void {
  context.clearRect(0, 0, scene.width, scene.theme.gridTop);
  paintStrip(context, scene);
  paintScale(context, scene);
}

function paintStrip(
  context: CanvasRenderingContext2D,
  { view, theme, events, width, selectedEvent }: OverviewScene,
): void {
  const { start, end, outcome } = view.blocks;
  const height = theme.overviewHeight;
  // With 1000 events on 500 pixels, event 200 lands at 100.
  const toX = (event: number) => (event / view.eventCount) * width;
  // The restore at the end takes back the rounded clip, which would otherwise cut off the scale.
  context.save();
  context.beginPath();
  context.roundRect(0, 0, width, height, theme.radius);
  context.clip();
  const attempts = createPixelColumns(width, theme.fills);
  for (const root of getRow(view, 0)) {
    attempts.add(toX(start[root]!), toX(end[root]!), outcome[root]!);
  }
  paintColumns(context, attempts.toImage(), 0, height);

  const [left, right] = [toX(events.start), toX(events.end)];
  context.fillStyle = theme.action;
  context.globalAlpha = 0.15;
  context.fillRect(left, 0, right - left, height);
  context.globalAlpha = 1;
  // The handles, of which at least a line is left of the narrowest window.
  context.fillRect(left, 0, 3, height);
  // A window from 40 to 41 pixels puts this handle at 40 instead of 38, on top of the left one.
  context.fillRect(Math.max(left, right - 3), 0, 3, height);
  if (selectedEvent !== null) context.fillRect(toX(selectedEvent) - 1, 0, 2, height);
  context.restore();
}

/** In pixels; room for the longest number. */
const TICK_DISTANCE = 90;

function paintScale(
  context: CanvasRenderingContext2D,
  { theme, events, width, formatNumber }: OverviewScene,
): void {
  const span = events.end - events.start;
  const line = theme.gridTop - theme.padding;
  context.fillStyle = theme.border;
  context.fillRect(0, line, width, 1);
  context.font = theme.axisFont;
  context.textBaseline = "bottom";
  const scale = { from: events.start, to: events.end, isWhole: true };
  for (const tick of getTicks(scale, width / TICK_DISTANCE)) {
    const x = ((tick - events.start) / span) * width;
    context.fillStyle = theme.border;
    context.fillRect(Math.min(x, width - 1), line - theme.gap, 1, theme.gap);
    const label = formatNumber(tick);
    const labelWidth = context.measureText(label).width;
    // Centred under its tick but kept inside: on 500 pixels, a label of 40 for a tick at 490
    // starts at 460, not 470.
    const labelX = Math.min(Math.max(0, x - labelWidth / 2), width - labelWidth);
    context.fillStyle = theme.dimmed;
    context.fillText(label, labelX, line - theme.gap - 2);
  }
}
