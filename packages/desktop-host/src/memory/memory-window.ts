/*
 * Models a desktop window as plain fields: the setters store what they are given, while
 * requestClose, resize and move emit the events that a user's act would cause. Views point back at
 * their window, so the list here and that pointer change together in addView and removeView.
 * Closing runs from requestClose, unless a listener cancels it, to destroy, which closes the
 * pages, emits closed and then has the host forget the window.
 */
import type { HostWindow, Size, WindowEvents, WindowOptions } from "../desktop-host.ts";
import { Events, wasCancelled } from "../shared/events.ts";
import type { MemoryHost } from "./memory-host.ts";
import type { MemoryPage, MemoryView } from "./memory-page.ts";

/** A window that is on no screen; a test does what its user would. */
export class MemoryWindow extends Events<WindowEvents> implements HostWindow {
  readonly #host: MemoryHost;
  readonly frame = null;
  /** From bottom to top. */
  views: MemoryView[] = [];
  title: string;
  backgroundColor: string | null;
  contentSize: Size;
  isDestroyed = false;
  isVisible = false;
  isMinimised = false;
  isEnabled = true;

  constructor(host: MemoryHost, options: WindowOptions) {
    super();
    this.#host = host;
    this.title = options.title;
    this.backgroundColor = options.backgroundColor ?? null;
    this.contentSize = { width: options.width, height: options.height };
  }

  addView(view: MemoryView, place: "top" | "bottom"): void {
    // Taken out first, so that adding a view again moves it instead of listing it twice: with [a,
    // b], adding a at the top gives [b, a].
    const others = this.views.filter((other) => other !== view);
    this.views = place === "top" ? [...others, view] : [view, ...others];
    view.window = this;
  }

  removeView(view: MemoryView): void {
    this.views = this.views.filter((other) => other !== view);
    view.window = null;
  }

  show(): void {
    this.isVisible = true;
  }

  hide(): void {
    this.isVisible = false;
  }

  restore(): void {
    this.isMinimised = false;
  }

  holdKeys(page: MemoryPage | null): void {
    this.#host.focusedPage = page;
  }

  async finishKeys(): Promise<void> {}

  setEnabled(enabled: boolean): void {
    this.isEnabled = enabled;
  }

  setTitle(title: string): void {
    this.title = title;
  }

  setBackgroundColor(color: string): void {
    this.backgroundColor = color;
  }

  destroy(): void {
    if (this.isDestroyed) return;
    // Set before anything is closed or told, so that a listener that calls destroy again does not
    // cause a second closed event.
    this.isDestroyed = true;
    this.isVisible = false;
    // removeView puts a new array in place, so a view taken out during this loop does not make it
    // skip another.
    for (const view of this.views) view.page.close();
    this.emit("closed", undefined);
    this.#host.forgetWindow(this);
  }

  /** The user closes the window; it stays when the shell cancels that. */
  requestClose(): void {
    if (!wasCancelled((event) => this.emit("closeRequested", event))) this.destroy();
  }

  resize(size: Size): void {
    this.contentSize = size;
    this.emit("resized", undefined);
  }

  move(): void {
    this.emit("moved", undefined);
  }
}
