import type { KeyPress, MessageBox, Rectangle, ThemeSource } from "../desktop-host.ts";

/** What travels between the host and the scripts that it runs in its pages, as JSON. */

/** The name under which a page finds its line to the host until the host's script has taken it. */
export const BINDING_NAME = "sendToHost";

/** Where a page asks for what it must have before it goes on. */
export const SYNCHRONOUS_PATH = "/.host/synchronous";

/** An empty document at a view's own site, shown for "about:blank". */
export const BLANK_PATH = "/.host/blank";

export const KEY_HEADER = "x-host-key";

/** What a view's script knows from its first moment. */
export interface BridgeSettings {
  /** Names the function through which the host speaks to this page, and proves who asks. */
  key: string;
  platform: string;
}

/** From the host to a view. */
export type HostMessage =
  | { type: "answer"; id: number; value: unknown }
  | { type: "failure"; id: number; error: string }
  | { type: "push"; channel: string; value: unknown }
  | { type: "stored"; key: string | null; value: string | null }
  | { type: "historyEntry"; address: string; state: unknown }
  | { type: "tooltipClosed" }
  /** The page has got a key that may lead to another field, and says when it is ready for the next. */
  | { type: "offerKeys"; offer: number }
  /** The keys are for another page now, though this one may still have the focus. */
  | { type: "holdKeys" }
  /** The page may have its keys again, unless it passed on more than the host has seen. */
  | { type: "releaseKeys"; passed: number }
  /** Returns a click that has waited, which the host is about to do again. */
  | { type: "returnClick"; id: number }
  /** The next piece of a text that was pasted while another page had the keyboard. */
  | { type: "paste"; text: string; isLast: boolean }
  /** Returns one of the files that were dropped last. */
  | { type: "showDroppedFile"; index: number };

/** The answer to what a page asks for synchronously. */
export type SynchronousAnswer = { value: unknown } | { error: string };

export interface DocumentStart {
  storage: [key: string, value: string][];
  /** The state of the history entry that is shown again, or null. */
  state: unknown;
}

/** By this a page knows a click that the host does again; that of a mouse itself is one half. */
export const RETURNED_PRESSURE = 0.25;

/** A key that goes to the host instead of the page that got it. */
export interface HeldKey {
  press: KeyPress;
  code: string;
  keyCode: number;
  /** What it types, "" for other keys. */
  text: string;
  /** In milliseconds, by the same clock for all pages; 0 for one that the host typed and the page gives back. */
  time: number;
}

/** From the page that frames a window's views to the host. */
export type FrameMessage =
  | { type: "resized"; width: number; height: number }
  | { type: "minimised"; isMinimised: boolean }
  | { type: "moved" }
  /** The window is in front, though a dialog of the system may have to be dealt with first. */
  | { type: "raised" }
  | { type: "theme"; theme: FrameTheme }
  | { type: "menuItem"; item: number }
  | { type: "heldKey"; key: HeldKey };

export interface FrameTheme {
  isDark: boolean;
  prefersReducedTransparency: boolean;
  prefersHighContrast: boolean;
}

/** One item of a menu on the screen. Its number names it when it is clicked. */
export interface FrameMenuItem {
  number: number;
  type: "command" | "separator" | "submenu";
  label: string;
  /** As it is shown, such as "Ctrl Shift S". */
  keys: string;
  enabled: boolean;
  submenu: FrameMenuItem[];
}

/** What the host can have the framing page do. */
export interface FrameCommands {
  /** Answers the element, so that the host learns which frame it holds. */
  createView(id: number): unknown;
  removeView(id: number): void;
  loadView(id: number, url: string): void;
  placeView(id: number, bounds: Rectangle): void;
  stackView(id: number, place: "top" | "bottom"): void;
  showView(id: number, isVisible: boolean): void;
  setClickable(id: number, isClickable: boolean): void;
  zoomViews(factor: number): void;
  /** `isLost` when the browser may take the view for the focused one though it is not. */
  focusView(id: number, isLost: boolean): void;
  /** Takes the focus from the views, so that the host gets all keys. */
  leaveViews(): void;
  /** The view has got the focus. */
  noteFocus(id: number): void;
  setTitle(title: string): void;
  setIcon(url: string): void;
  setBackground(color: string): void;
  setTheme(source: ThemeSource): void;
  setLeastSize(width: number, height: number): void;
  setEnabled(isEnabled: boolean): void;
  setMenuBar(items: FrameMenuItem[]): void;
  openMenuBar(): void;
  /** At a place inside a view, in the view's own pixels. */
  showContextMenu(items: FrameMenuItem[], view: number, x: number, y: number): void;
  showMessage(message: MessageBox): Promise<number>;
  createTooltip(view: number, url: string): void;
  showTooltip(view: number, height: number, zoom: number): void;
  hideTooltip(view: number): void;
  writeClipboard(text: string): Promise<void>;
}
