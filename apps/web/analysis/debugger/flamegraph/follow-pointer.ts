import type { PointerEvent } from "react";

/** A pointer that moved less has clicked; in pixels. */
const CLICK_DISTANCE = 4;

/** Reports how far the pointer has come until it is let go. Tells whether it was more than a click. */
export function followPointer(
  { currentTarget, clientX, clientY, pointerId }: PointerEvent,
  onMove: (x: number, y: number) => void,
): Promise<boolean> {
  currentTarget.setPointerCapture(pointerId);
  let hasMoved = false;
  const ended = new AbortController();
  return new Promise((resolve) => {
    const { signal } = ended;
    const move = (event: Event) => {
      if (!(event instanceof globalThis.PointerEvent)) return;
      const [x, y] = [event.clientX - clientX, event.clientY - clientY];
      hasMoved ||= Math.hypot(x, y) > CLICK_DISTANCE;
      if (hasMoved) onMove(x, y);
    };
    const end = () => {
      ended.abort();
      resolve(hasMoved);
    };
    currentTarget.addEventListener("pointermove", move, { signal });
    currentTarget.addEventListener("lostpointercapture", end, { signal });
  });
}
