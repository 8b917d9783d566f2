import type { Cancellable, EventSource } from "./events.ts";
import type { HostPage, HostView } from "./pages.ts";

/** A window, which shows nothing but its views. */
export interface HostWindow extends EventSource<WindowEvents> {
  readonly isDestroyed: boolean;
  readonly isVisible: boolean;
  readonly isMinimised: boolean;
  /** The size of the area that views can cover, in device-independent pixels. */
  readonly contentSize: Size;
  /** Frosted and overlaid window frames, where the system has them. */
  readonly frame: WindowFrame | null;

  /** Adds the view above or beneath all others; a view that is there already only changes place. */
  addView(view: HostView, place: "top" | "bottom"): void;
  removeView(view: HostView): void;
  show(): void;
  hide(): void;
  restore(): void;
  /**
   * The keys that are pressed from now on are for this page, or with null wait for one, until the shell
   * gives a page the focus: what takes it meanwhile by itself, or by a click, gets none.
   */
  holdKeys(page: HostPage | null): void;
  /**
   * Resolves when the page that keys wait for has got those pressed until now. What the asking page still
   * passes on comes afterwards.
   */
  finishKeys(asking: HostPage): Promise<void>;
  /** A disabled window takes no input. */
  setEnabled(enabled: boolean): void;
  setTitle(title: string): void;
  /** The colour behind the views, "#rrggbb" or "#aarrggbb". */
  setBackgroundColor(color: string): void;
  /** Closes the window without a close request. */
  destroy(): void;
}

/** What happens to a window. */
export interface WindowEvents {
  /** The user wants to close the window. */
  closeRequested: Cancellable;
  /** The pages of the window's views have ended with it. */
  closed: undefined;
  moved: undefined;
  resized: undefined;
}

/** What a new window looks like; sizes are in device-independent pixels. */
export interface WindowOptions {
  title: string;
  /** The path of a PNG file. */
  icon: string | null;
  width: number;
  height: number;
  minWidth: number;
  minHeight: number;
  /** The colour before and behind the first view; by default that of the theme. */
  backgroundColor?: string;
  frame?: WindowFrameOptions;
}

/** What the window's frame should look like where the system offers it; ignored elsewhere. */
export interface WindowFrameOptions {
  hiddenTitleBar?: boolean;
  titleBarOverlay?: boolean;
  backgroundMaterial?: "acrylic" | "none";
  /** Where macOS puts the three window buttons. */
  buttonPosition?: Point;
}

/** What can be changed of a frame that the system lets programs shape. */
export interface WindowFrame {
  setVibrancy(vibrancy: "popover" | null): void;
  setTitleBarOverlay(overlay: { color?: string; symbolColor?: string; height?: number }): void;
  setApplicationDetails(details: { applicationId: string; icon: string }): void;
}

/**
 * A small see-through strip over a window, which a page opened and draws into. It takes neither
 * focus nor clicks and may open and load nothing.
 */
export interface TooltipWindow extends EventSource<{ closed: undefined }> {
  readonly isDestroyed: boolean;
  setZoomFactor(factor: number): void;
  /** Shows the strip without giving it the focus. */
  show(): void;
  close(): void;
}

/** In device-independent pixels. */
export interface Size {
  width: number;
  height: number;
}

/** In device-independent pixels. */
export interface Point {
  x: number;
  y: number;
}

/** In device-independent pixels. */
export type Rectangle = Point & Size;
