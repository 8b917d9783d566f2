import { type HostMenu, type HostPage, LoadError, type PageEvents } from "../desktop-host.ts";
import { Events, wasCancelled } from "../shared/events.ts";
import type { MessageHandlers } from "../shared/message-handlers.ts";
import { throughJson } from "../shared/through-json.ts";
import { toAddress, toPageUrl } from "./addresses.ts";
import type { TooltipFrame } from "./chromium-tooltip.ts";
import { type EditCommand, EditKeys } from "./edit-keys.ts";
import { PageBridge } from "./page-bridge.ts";
import { PageLoad } from "./page-load.ts";
import { PageRelay } from "./page-relay.ts";
import type { ProtocolSession } from "./protocol.ts";
import type { NavigatedFrame } from "./protocol-types.ts";
import type { SharedStorage } from "./shared-storage.ts";
import { ViewHistory } from "./view-history.ts";
import type { SynchronousAnswer, SynchronousRequest } from "./wire.ts";

/** What all pages share. */
export interface PageServices {
  readonly messages: MessageHandlers;
  readonly storage: SharedStorage;
  /** The page that the keyboard and the menus' edit commands go to. */
  focusedPage: ChromiumPage | null;
  readonly zoomFactor: number;
  /** Has the browser follow the shell's rule for the page as it is now. */
  applyPermissions(page: ChromiumPage): void;
  /** A key that the page made no use of. */
  pressKey(press: PageEvents["keyPressed"]): void;
  /** Tells the other views of a change in the shared storage. */
  store(source: ChromiumPage, key: string | null, value: string | null): void;
}

/** What a page asks of the view that shows it. */
export interface PageFrame extends TooltipFrame {
  load(url: string): void;
  focus(): void;
  /** The page has got the focus. */
  noteFocus(): void;
  remove(): void;
  showContextMenu(menu: HostMenu, x: number, y: number): void;
  toggleDeveloperTools(): void;
  /** Has the strip loaded that the page may later draw into. */
  prepareTooltip(): void;
}

/** What one view shows in Chromium. */
export class ChromiumPage extends Events<PageEvents> implements HostPage {
  readonly bridge = new PageBridge();
  readonly #services: PageServices;
  readonly #frame: PageFrame;
  /** The site that the browser knows the page by. */
  readonly origin: string;
  /** The document's isolation policy; only documents with the same one can reach each other. */
  isolation: string | null = null;
  readonly #relay: PageRelay;
  readonly #history = new ViewHistory();
  readonly #editKeys = new EditKeys();
  #session: ProtocolSession | null = null;
  #load: PageLoad | null = null;
  /** What the page downloads: the browser asks for it as if it were the next document. */
  #download = "";
  #url = "";
  #documentId: string | null = null;
  /** What the next document finds as its history entry's state. */
  #startState: unknown = null;
  #isDestroyed = false;
  #isCrashed = false;

  constructor(services: PageServices, frame: PageFrame, origin: string) {
    super();
    this.#services = services;
    this.#frame = frame;
    this.origin = origin;
    this.#relay = new PageRelay(this, services, frame);
    this.#followBridge();
  }

  get address(): string {
    return toAddress(this.#url);
  }

  get documentId(): string | null {
    return this.#documentId;
  }

  get isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  get isCrashed(): boolean {
    return this.#isCrashed;
  }

  get hasFocus(): boolean {
    return this.#services.focusedPage === this;
  }

  get canGoBack(): boolean {
    return this.#history.canStep(-1);
  }

  get canGoForward(): boolean {
    return this.#history.canStep(1);
  }

  get zoomFactor(): number {
    return this.#services.zoomFactor;
  }

  async load(address: string): Promise<void> {
    if (this.#isDestroyed) throw new LoadError("The page was closed.", true);
    const url = toPageUrl(address, this.origin);
    if (!url) throw new LoadError(`A view cannot show ${address}.`, false);
    this.#load?.abort();
    const load = new PageLoad(url);
    this.#load = load;
    this.#frame.load(url);
    await load.done;
  }

  focus(): void {
    // To have it given once more, the page would lose it for a moment, and a key pressed then.
    if (this.hasFocus && this.#editKeys.hasFocus) return;
    this.#services.focusedPage = this;
    this.#frame.focus();
  }

  close(): void {
    if (this.#isDestroyed) return;
    this.#frame.remove();
    this.end();
  }

  goBack(): void {
    this.#step(-1);
  }

  goForward(): void {
    this.#step(1);
  }

  clearHistory(): void {
    this.#history.clear();
  }

  undo(): void {
    this.#session?.post("Runtime.evaluate", { expression: 'document.execCommand("undo")' });
  }

  redo(): void {
    this.#session?.post("Runtime.evaluate", { expression: 'document.execCommand("redo")' });
  }

  toggleDeveloperTools(): void {
    this.#frame.toggleDeveloperTools();
  }

  send(channel: string, value?: unknown): void {
    this.bridge.post({ type: "push", channel, value: throughJson(value) });
  }

  edit(command: EditCommand): void {
    if (this.#session) this.#editKeys.press(this.#session, command);
  }

  /** Follows the process that now shows the page. */
  follow(session: ProtocolSession, frameId: string): void {
    this.#session = session;
    const whileCurrent =
      <Event>(listener: (event: Event) => void) =>
      (event: Event) => {
        if (session === this.#session && !this.#isDestroyed) listener(event);
      };
    session.on(
      "Page.frameNavigated",
      whileCurrent(({ frame }) => frame.id === frameId && this.#showDocument(frame)),
    );
    session.on(
      "Page.navigatedWithinDocument",
      whileCurrent(({ url }) => this.#moveWithin(url)),
    );
    session.on(
      "Page.domContentEventFired",
      whileCurrent(() => {
        if (this.isHeard("tooltipOpened")) this.#frame.prepareTooltip();
        this.emit("documentReady", undefined);
      }),
    );
    session.on(
      "Page.loadEventFired",
      whileCurrent(() => this.#load?.isShown && this.#finishLoad()),
    );
    session.on(
      "Inspector.targetCrashed",
      whileCurrent(() => this.#crash()),
    );
    session.post("Page.enable");
    session.post("Inspector.enable");
  }

  /** The page is gone, with its view or with the whole window. */
  end(): void {
    if (this.#isDestroyed) return;
    this.#isDestroyed = true;
    this.#load?.abort();
    if (this.hasFocus) this.#services.focusedPage = null;
    this.emit("destroyed", undefined);
  }

  /**
   * Decides whether the browser may replace the document. What the shell ordered and a reload pass;
   * the shell is asked about everything that the page itself does.
   */
  admitDocument(url: string): boolean {
    if (url === this.#download) {
      this.#download = "";
      return true;
    }
    const address = toAddress(url);
    if (this.#load?.isFor(url)) this.#load.isRequested = true;
    else if (url !== this.#url.split("#", 1)[0] && !this.#mayLeave(address)) return false;
    const { current } = this.#history;
    this.#startState = current?.address.split("#", 1)[0] === address ? current.state : null;
    return true;
  }

  /** Whether the browser loads this from the page's own site. */
  owns(url: string): boolean {
    return url.startsWith(`${this.origin}/`);
  }

  /** The shell could not answer the request for the document. */
  failDocument(url: string, message: string): void {
    if (this.#load?.isFor(url)) this.#load.failure = message;
  }

  /** What the page needs before it can show anything is missing. */
  fail(message: string): void {
    if (this.#load) this.#load.failure = message;
    this.#finishLoad();
  }

  async answerSynchronously(request: SynchronousRequest): Promise<SynchronousAnswer> {
    // The first document may ask before the browser has told of it, and would be taken for a stranger.
    if (this.#documentId === null) await this.#load?.shown;
    return this.#relay.answerSynchronously(request, this.#startState);
  }

  #mayLeave(address: string): boolean {
    return !wasCancelled(({ cancel }) => this.emit("navigationRequested", { address, cancel }));
  }

  #showDocument({ url, urlFragment = "", loaderId }: NavigatedFrame): void {
    if (this.#load?.isRequested) this.#load.show();
    // The browser shows a page of its own when it refuses a document.
    if (!this.owns(url)) {
      if (this.#load?.isShown) this.#load.failure = "The browser refused the document.";
      return;
    }
    this.#url = url + urlFragment;
    this.#documentId = loaderId;
    // A document tells when it gets the focus.
    this.#editKeys.setFocus(false);
    this.#isCrashed = false;
    const { address } = this;
    const entry = { address, state: this.#startState, documentId: loaderId };
    if (this.#history.current?.address === address) this.#history.replace(entry);
    else this.#history.push(entry);
    this.#services.applyPermissions(this);
    this.emit("navigated", { address, withinDocument: false });
  }

  #moveWithin(url: string): void {
    this.#url = url;
    // A load that only changes the fragment brings no new document.
    if (this.#load?.url === url) this.#finishLoad();
    this.emit("navigated", { address: this.address, withinDocument: true });
  }

  #finishLoad(): void {
    this.#load?.finish();
    this.#load = null;
  }

  #crash(): void {
    this.#isCrashed = true;
    this.#load?.abort();
    this.#load = null;
    this.emit("processGone", { reason: "crashed" });
  }

  #step(offset: number): void {
    const entry = this.#history.step(offset);
    if (!entry) return;
    if (entry.documentId !== this.#documentId) {
      // Whoever waits for a load hears of its failure; a step back has nobody who waits.
      this.load(entry.address).catch(() => {});
      return;
    }
    const address = toPageUrl(entry.address, this.origin) ?? "";
    this.bridge.post({ type: "historyEntry", address, state: entry.state });
  }

  /** What the page does to its history, its address and the focus. */
  #followBridge(): void {
    const { bridge } = this;
    bridge.on("history", ({ change, state }) => {
      const { address } = this;
      this.#history[change]({ address, state, documentId: this.#documentId ?? "" });
      this.emit("navigated", { address, withinDocument: true });
    });
    bridge.on("historyStep", ({ offset }) => this.#step(offset));
    bridge.on("navigate", ({ address: url }) => {
      const address = toAddress(url);
      if (this.#mayLeave(address)) this.load(address).catch(() => {});
    });
    bridge.on("download", ({ address }) => {
      this.#download = address.split("#", 1)[0] ?? "";
    });
    bridge.on("focus", ({ hasFocus }) => {
      if (hasFocus) {
        this.#services.focusedPage = this;
        this.#frame.noteFocus();
      }
      this.#editKeys.setFocus(hasFocus);
    });
  }
}
