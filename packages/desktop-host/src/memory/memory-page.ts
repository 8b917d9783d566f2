/*
 * Stands in for a browser's views and pages by keeping their state in plain fields. A view creates
 * its page, and the page shares the host's focus, load answers, message handlers and permission
 * rule. The shell's calls change fields or are recorded, while the methods that a test calls emit
 * the events to which the shell listens. Values exchanged with the bridge pass through JSON in
 * both directions, so neither side holds the other's objects.
 */
import {
  type BridgeHost,
  type ContextMenuRequest,
  type HostMenu,
  type HostPage,
  type HostView,
  type KeyPress,
  LoadError,
  type PageEvents,
  type PermissionRequest,
  type Rectangle,
  type TooltipWindow,
  type ViewOptions,
} from "../desktop-host.ts";
import { Events, wasCancelled } from "../shared/events.ts";
import { throughJson } from "../shared/through-json.ts";
import type { MemoryHost } from "./memory-host.ts";
import type { MemoryWindow } from "./memory-window.ts";

/** A view whose place and visibility a test can read. */
export class MemoryView implements HostView {
  readonly page: MemoryPage;
  readonly options: ViewOptions;
  bounds: Rectangle = { x: 0, y: 0, width: 0, height: 0 };
  isVisible = true;
  isClickable = true;
  window: MemoryWindow | null = null;

  constructor(host: MemoryHost, options: ViewOptions) {
    this.options = options;
    this.page = new MemoryPage(host);
  }

  setBounds(bounds: Rectangle): void {
    this.bounds = bounds;
  }

  setClickable(clickable: boolean): void {
    this.isClickable = clickable;
  }

  setVisible(visible: boolean): void {
    this.isVisible = visible;
  }
}

/** A page without a browser: a test says what it does, and reads what the shell did to it. */
export class MemoryPage extends Events<PageEvents> implements HostPage {
  /** What the shell sent, oldest first. */
  readonly sent: { channel: string; value: unknown }[] = [];
  /** What the shell had the page undo and redo. */
  readonly edits: ("undo" | "redo")[] = [];
  readonly #host: MemoryHost;
  /**
   * Kept apart from the page's own events, so that a channel named "destroyed", say, cannot set
   * off the shell's listeners.
   */
  readonly #pushes = new Events<Record<string, unknown>>();
  /**
   * One empty entry stands for a page that has shown nothing; the first address replaces it, so
   * there is nothing to go back to after the first load.
   */
  #history = [""];
  #position = 0;
  /**
   * Counts finished loads. Only `load` raises it, so moves within a document and steps through the
   * history keep the same `documentId`.
   */
  #documents = 0;
  isDestroyed = false;
  isCrashed = false;
  zoomFactor = 1;
  hasDeveloperTools = false;

  constructor(host: MemoryHost) {
    super();
    this.#host = host;
  }

  get address(): string {
    return this.#history[this.#position]!;
  }

  get documentId(): string | null {
    return this.#documents ? `document-${this.#documents}` : null;
  }

  get hasFocus(): boolean {
    return this.#host.focusedPage === this;
  }

  get canGoBack(): boolean {
    return this.#position > 0;
  }

  get canGoForward(): boolean {
    return this.#position < this.#history.length - 1;
  }

  async load(address: string): Promise<void> {
    // Nothing has changed yet at this point, so a load that fails here keeps the old address,
    // history and document. Even an answer that is no promise gives other code a turn, in which
    // the page may be closed.
    await this.#host.answerLoad(this, address);
    if (this.isDestroyed) throw new LoadError("The page was closed.", true);
    this.isCrashed = false;
    // Raised before `#show` emits "navigated", so that listeners already read the new
    // `documentId`; "documentReady" comes last.
    this.#documents++;
    this.#show(address, false);
    this.emit("documentReady", undefined);
  }

  focus(): void {
    this.#host.focusedPage = this;
  }

  close(): void {
    if (this.isDestroyed) return;
    // Set before the event, so that a listener that closes the page again does not emit
    // "destroyed" twice.
    this.isDestroyed = true;
    if (this.hasFocus) this.#host.focusedPage = null;
    this.emit("destroyed", undefined);
  }

  goBack(): void {
    this.#step(-1);
  }

  goForward(): void {
    this.#step(1);
  }

  clearHistory(): void {
    this.#history = [this.address];
    this.#position = 0;
  }

  undo(): void {
    this.edits.push("undo");
  }

  redo(): void {
    this.edits.push("redo");
  }

  async isInUse(): Promise<boolean> {
    return this.#host.isInUse;
  }

  toggleDeveloperTools(): void {
    this.hasDeveloperTools = !this.hasDeveloperTools;
  }

  send(channel: string, value?: unknown): void {
    if (this.isDestroyed) return;
    // `sent` and the bridge's listeners get the value as it arrives, not the object that the shell
    // passed in.
    const arrived = throughJson(value);
    this.sent.push({ channel, value: arrived });
    this.#pushes.emit(channel, arrived);
  }

  /**
   * Speaks for the page, as its bridge script would. Another frame or address can be given to test
   * what the shell refuses.
   */
  speak({
    isMainFrame = true,
    address,
  }: {
    isMainFrame?: boolean;
    address?: string;
  } = {}): BridgeHost & {
    readonly exposed: Record<string, unknown>;
  } {
    const { messages, application } = this.#host;
    // Built anew for each message, so a bridge that is kept across a navigation reports the page's
    // current address unless a fixed one was given.
    const sender = () => ({ page: this, isMainFrame, address: address ?? this.address });
    const arrive = (values: readonly unknown[]) => values.map(throughJson);
    const exposed: Record<string, unknown> = {};
    return {
      platform: application.platform,
      holdKeys: () => () => {},
      request: (channel, ...values) => messages.request(sender(), channel, arrive(values)),
      sendSynchronous: (channel, ...values) =>
        messages.answerSynchronously(sender(), channel, arrive(values)),
      send: (channel, ...values) => messages.receive(sender(), channel, arrive(values)),
      listen: (channel, listener) => this.#pushes.on(channel, listener),
      expose: (name, value) => {
        exposed[name] = value;
      },
      exposed,
    };
  }

  /** The page moves to another address without loading a document. */
  moveWithin(address: string): void {
    this.#show(address, true);
  }

  /** The page wants to leave for another address; answers whether the shell let it. */
  startNavigation(address: string): boolean {
    // Only asks: the address stays as it is even when the answer is true, and the test makes the
    // move itself.
    return !wasCancelled(({ cancel }) => this.emit("navigationRequested", { address, cancel }));
  }

  /** The page wants to open a window; answers the strip that the shell allowed, or null. */
  openWindow(
    address: string,
    frameName = "",
  ): (TooltipWindow & { readonly height: number }) | null {
    // Stays null unless a listener calls `allowTooltip` while the event is being emitted; a later
    // call comes too late. The shell hears of the strip through "tooltipOpened" before the caller
    // gets it.
    let height: number | null = null;
    this.emit("windowRequested", {
      address,
      frameName,
      allowTooltip: (options) => {
        height = options.height;
      },
    });
    if (height === null) return null;
    const tooltip = new MemoryTooltip(height);
    this.emit("tooltipOpened", tooltip);
    return tooltip;
  }

  pressKey(key: string, details: Partial<KeyPress> = {}): void {
    const released = { ctrl: false, alt: false, shift: false, meta: false, composing: false };
    // Modifiers count as released unless `details` says otherwise, so `pressKey("a", { ctrl: true
    // })` reports Ctrl alone as held. `key` comes last and cannot be overridden.
    this.emit("keyPressed", { ...released, ...details, key });
  }

  pressRightButton(): void {
    this.emit("rightButtonPressed", undefined);
  }

  /** Answers the menu that the shell shows for a right click, or null. */
  requestContextMenu(request: Partial<Omit<ContextMenuRequest, "show">>): HostMenu | null {
    // The menu has to be shown during the event to be returned. A `can` in the request replaces
    // the whole default object, so it must name all four abilities.
    let shown: HostMenu | null = null;
    this.emit("contextMenuRequested", {
      linkAddress: "",
      selectionText: "",
      isEditable: false,
      can: { cut: false, copy: false, paste: false, selectAll: false },
      ...request,
      show: (menu) => {
        shown = menu;
      },
    });
    return shown;
  }

  /**
   * Puts the question straight to the current rule. `details` can replace any field, for instance
   * to ask from a subframe or another address.
   */
  askPermission(permission: string, details: Partial<PermissionRequest> = {}): boolean {
    const { address } = this;
    return this.#host.permissions.decide({
      page: this,
      permission,
      isMainFrame: true,
      address,
      ...details,
    });
  }

  crash(reason = "crashed"): void {
    // A crashed page is not destroyed: it keeps its address and history, and the next load that
    // succeeds clears the flag.
    this.isCrashed = true;
    this.emit("processGone", { reason });
  }

  #step(offset: number): void {
    // Past either end there is no entry, so the step does nothing and emits no event. From
    // position 0, -1 looks up index -1, which is undefined.
    if (this.#history[this.#position + offset] === undefined) return;
    this.#position += offset;
    this.emit("navigated", { address: this.address, withinDocument: true });
  }

  #show(address: string, withinDocument: boolean): void {
    const isFirst = this.address === "";
    // A new address drops the entries ahead of the current one: with a, b, c and position 1,
    // showing d gives a, b, d and position 2.
    this.#history = isFirst ? [address] : [...this.#history.slice(0, this.#position + 1), address];
    this.#position = this.#history.length - 1;
    this.emit("navigated", { address, withinDocument });
  }
}

/**
 * Records what the shell does to the strip. Closing is final and emits "closed" once, however
 * often `close` is called.
 */
class MemoryTooltip extends Events<{ closed: undefined }> implements TooltipWindow {
  readonly height: number;
  isDestroyed = false;
  isVisible = false;
  zoomFactor = 1;

  constructor(height: number) {
    super();
    this.height = height;
  }

  setZoomFactor(factor: number): void {
    this.zoomFactor = factor;
  }

  show(): void {
    this.isVisible = true;
  }

  close(): void {
    if (this.isDestroyed) return;
    this.isDestroyed = true;
    this.emit("closed", undefined);
  }
}
