/** The events in sight, the end exclusive, with fractions. */
export interface EventWindow {
  start: number;
  end: number;
}

/** In events. */
export const NARROWEST_WINDOW = 2;

/** Moves and widens a window until it lies within the trace. */
export function fitWindow(start: number, span: number, eventCount: number): EventWindow {
  const fitting = Math.min(Math.max(span, NARROWEST_WINDOW), eventCount);
  const from = Math.min(Math.max(start, 0), eventCount - fitting);
  return { start: from, end: from + fitting };
}

/** Makes a window wider by a factor. The event `centre` keeps its place. */
export function zoomWindow(
  { start, end }: EventWindow,
  factor: number,
  centre: number,
  eventCount: number,
): EventWindow {
  const span = Math.min(Math.max((end - start) * factor, NARROWEST_WINDOW), eventCount);
  return fitWindow(centre - ((centre - start) / (end - start)) * span, span, eventCount);
}

/** Moves a window to a block that is out of sight, in part or, when it is longer, as a whole. */
export function revealInWindow(
  window: EventWindow,
  block: EventWindow,
  eventCount: number,
): EventWindow {
  const span = window.end - window.start;
  const isShown =
    block.end - block.start > span
      ? block.start < window.end && block.end > window.start
      : block.start >= window.start && block.end <= window.end;
  return isShown ? window : fitWindow(block.start - span / 4, span, eventCount);
}
