import type { Cancellable, EventSource } from "./events.ts";
import type { HostMenu } from "./menus.ts";
import type { Rectangle, TooltipWindow } from "./windows.ts";

/** A place in a window with the page that it shows. */
export interface HostView {
  readonly page: HostPage;
  /** Places the view inside the window's content area, in device-independent pixels. */
  setBounds(bounds: Rectangle): void;
  /** A new view is visible. */
  setVisible(visible: boolean): void;
  /** Clicks on a view that takes none do nothing. */
  setClickable(clickable: boolean): void;
}

/** What holds for a view as long as it lives. */
export interface ViewOptions {
  developerTools: boolean;
  /** A page whose process the new one may start from. */
  cloneOf?: HostPage;
}

/** What one view shows. */
export interface HostPage extends EventSource<PageEvents> {
  /** The address now shown, "" before the first load. */
  readonly address: string;
  /** Names the document now shown; every full load gives another one. Null before the first. */
  readonly documentId: string | null;
  readonly isDestroyed: boolean;
  readonly isCrashed: boolean;
  readonly hasFocus: boolean;
  readonly canGoBack: boolean;
  readonly canGoForward: boolean;
  /** 1 is the natural size; the menus' zoom commands change it for all pages together. */
  readonly zoomFactor: number;

  /** Resolves when the page has loaded; rejects with a `LoadError`. */
  load(address: string): Promise<void>;
  focus(): void;
  /** Ends the page at once, without asking it. */
  close(): void;
  goBack(): void;
  goForward(): void;
  /** Forgets every address but the one now shown. */
  clearHistory(): void;
  /** Undoes the last change in the page's focused field, as the browser itself would. */
  undo(): void;
  redo(): void;
  toggleDeveloperTools(): void;
  /** Whether the user clicked or typed in the window within the last seconds. */
  isInUse(): Promise<boolean>;
  /** Sends a JSON value to the page's listeners of this channel. */
  send(channel: string, value?: unknown): void;
}

/** What happens to a page, or what it asks for. */
export interface PageEvents {
  /** A newly loaded document can be read and drawn. */
  documentReady: undefined;
  /** The page shows another address, after a full load or a step within the document. */
  navigated: { address: string; withinDocument: boolean };
  /** The page itself, or a redirect, wants to leave its document for another address. */
  navigationRequested: Cancellable & { address: string };
  windowRequested: WindowRequest;
  /** The strip that a listener of "windowRequested" allowed is there, not yet shown. */
  tooltipOpened: TooltipWindow;
  keyPressed: KeyPress;
  rightButtonPressed: undefined;
  /** Files were dropped at a place where the page makes no use of them. */
  filesDropped: { paths: readonly string[] };
  /** A file that the page had the browser save is on the disk; null if it could not be written. */
  downloaded: { path: string | null };
  contextMenuRequested: ContextMenuRequest;
  destroyed: undefined;
  /** The page's process crashed or was killed; the page can be loaded again. */
  processGone: { reason: string };
}

/** A page wants to open a window; nothing opens unless a listener allows it at once. */
export interface WindowRequest {
  readonly address: string;
  readonly frameName: string;
  /** The strip covers the top of the window's content area, `height` pixels high. */
  allowTooltip(options: { height: number }): void;
}

/** Escape, a function key or a key pressed together with Ctrl, Alt or Meta. */
export interface KeyPress {
  /** The key's name as in DOM events, such as "Escape" or "s". */
  key: string;
  ctrl: boolean;
  alt: boolean;
  shift: boolean;
  meta: boolean;
  /** The key belongs to a text composition under way. */
  composing: boolean;
}

/** A right click, with what lies beneath it. */
export interface ContextMenuRequest {
  /** The link under the pointer, "" for none. */
  readonly linkAddress: string;
  readonly selectionText: string;
  readonly isEditable: boolean;
  readonly can: { cut: boolean; copy: boolean; paste: boolean; selectAll: boolean };
  /** Shows the menu at the place where this request came from. */
  show(menu: HostMenu): void;
}

/** A page that could not be loaded. */
export class LoadError extends Error {
  override name = "LoadError";
  constructor(
    message: string,
    /** True when a newer load, or the end of the page, took this one's place. */
    readonly aborted: boolean,
  ) {
    super(message);
  }
}
