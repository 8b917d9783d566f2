import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./resize-handle.module.css";

/** In pixels. */
export interface ResizeBounds {
  min: number;
  max: number;
  value: number;
}

interface ResizeHandleProps {
  ariaLabel: string;
  className?: string;
  /** Read when a drag begins and on each key, so it may measure the page. */
  getBounds: () => ResizeBounds;
  onValueChange: (value: number) => void;
  /** The panel lies behind the handle: a movement towards the start enlarges it. */
  reverseDirection?: boolean;
  /** That of the line: a vertical one stands between columns. */
  orientation?: "vertical" | "horizontal";
  onResizeEnd?: () => void;
  /** Returns to the size that the panel has by itself. */
  onReset: () => void;
}

interface Drag {
  /** Where the pointer went down, along the axis of the movement. */
  start: number;
  bounds: ResizeBounds;
  hasResized: boolean;
}

const KEY_STEP = 10;

const keyDirections: Record<"vertical" | "horizontal", Record<string, number>> = {
  vertical: { ArrowLeft: -1, ArrowRight: 1 },
  horizontal: { ArrowUp: -1, ArrowDown: 1 },
};

function clamp(value: number, { min, max }: ResizeBounds): number {
  return Math.max(min, Math.min(value, max));
}

/** The line between two panels, by which they are resized. The size itself is the caller's. */
export function ResizeHandle({
  ariaLabel,
  className,
  getBounds,
  onValueChange,
  reverseDirection = false,
  orientation = "vertical",
  onResizeEnd,
  onReset,
}: ResizeHandleProps) {
  const drag = useRef<Drag>(null);
  const [isActive, setIsActive] = useState(false);
  // What assistive technology reads out; worth measuring only for who has the focus here.
  const [announced, setAnnounced] = useState<ResizeBounds | null>(null);
  const direction = reverseDirection ? -1 : 1;

  useEffect(
    () => () => {
      if (drag.current) document.body.classList.remove(styles.resizing!);
    },
    [],
  );

  function getPosition(event: PointerEvent): number {
    return orientation === "vertical" ? event.clientX : event.clientY;
  }

  function getKeyValue(key: string, bounds: ResizeBounds): number | undefined {
    if (key === "Home") return bounds.min;
    if (key === "End") return bounds.max;
    const keyDirection = keyDirections[orientation][key];
    return keyDirection && clamp(bounds.value + KEY_STEP * keyDirection * direction, bounds);
  }

  function handleKeyDown(event: KeyboardEvent) {
    if (event.key === "Enter") {
      event.preventDefault();
      onReset();
      return;
    }
    const value = getKeyValue(event.key, getBounds());
    if (value === undefined) return;
    event.preventDefault();
    onValueChange(value);
    onResizeEnd?.();
    setAnnounced(getBounds());
  }

  function handlePointerDown(event: PointerEvent<HTMLElement>) {
    if (event.button !== 0 || drag.current) return;
    drag.current = { start: getPosition(event), bounds: getBounds(), hasResized: false };
    event.currentTarget.setPointerCapture(event.pointerId);
    document.body.classList.add(styles.resizing!);
    setIsActive(true);
  }

  function handlePointerMove(event: PointerEvent<HTMLElement>) {
    if (!drag.current || !event.currentTarget.hasPointerCapture(event.pointerId)) return;
    const { start, bounds } = drag.current;
    const distance = getPosition(event) - start;
    if (distance === 0 && !drag.current.hasResized) return;
    drag.current.hasResized = true;
    onValueChange(clamp(bounds.value + distance * direction, bounds));
  }

  function handlePointerEnd(event: PointerEvent<HTMLElement>) {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    event.currentTarget.releasePointerCapture(event.pointerId);
    endDrag();
  }

  function endDrag() {
    if (!drag.current) return;
    const { hasResized } = drag.current;
    drag.current = null;
    document.body.classList.remove(styles.resizing!);
    setIsActive(false);
    if (hasResized) onResizeEnd?.();
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule cannot be moved
    <div
      role="separator"
      tabIndex={0}
      aria-label={ariaLabel}
      aria-orientation={orientation}
      aria-valuenow={announced ? Math.round(announced.value) : undefined}
      aria-valuemin={announced ? Math.round(announced.min) : undefined}
      aria-valuemax={announced ? Math.round(announced.max) : undefined}
      className={joinClasses(styles.handle, className)}
      data-active={isActive || undefined}
      onFocus={() => setAnnounced(getBounds())}
      onKeyDown={handleKeyDown}
      // Whoever drags it goes on typing where the cursor was; only the Tab key leads here.
      onMouseDown={(event) => event.preventDefault()}
      onDoubleClick={onReset}
      onPointerDown={handlePointerDown}
      onPointerMove={handlePointerMove}
      onPointerUp={handlePointerEnd}
      onPointerCancel={handlePointerEnd}
      onLostPointerCapture={endDrag}
    />
  );
}
