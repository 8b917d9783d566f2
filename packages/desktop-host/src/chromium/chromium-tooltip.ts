/*
 * Has a view's frame show and hide a strip for tooltips, at a height that stays fixed and a zoom
 * factor that may change. A new factor draws a visible strip again at once, while a hidden one
 * gets it with its next show(). Closing is final, and later calls of show() or close() do nothing.
 */
import type { TooltipWindow } from "../desktop-host.ts";
import { Events } from "../shared/events.ts";

/** What a strip asks of the view whose page draws into it. */
export interface TooltipFrame {
  showTooltip(height: number, zoomFactor: number): void;
  hideTooltip(): void;
}

/** The strip over the top of a window's views. */
export class ChromiumTooltip extends Events<{ closed: undefined }> implements TooltipWindow {
  readonly #frame: TooltipFrame;
  readonly #height: number;
  readonly #onClosed: () => void;
  #zoomFactor = 1;
  #isVisible = false;
  #isDestroyed = false;

  constructor(frame: TooltipFrame, height: number, onClosed: () => void) {
    super();
    this.#frame = frame;
    this.#height = height;
    this.#onClosed = onClosed;
  }

  get isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  setZoomFactor(factor: number): void {
    this.#zoomFactor = factor;
    if (this.#isVisible) this.show();
  }

  show(): void {
    if (this.#isDestroyed) return;
    this.#isVisible = true;
    this.#frame.showTooltip(this.#height, this.#zoomFactor);
  }

  close(): void {
    if (this.#isDestroyed) return;
    // Set before the calls below, so that a listener that closes again does nothing.
    this.#isDestroyed = true;
    this.#frame.hideTooltip();
    this.#onClosed();
    this.emit("closed", undefined);
  }
}
