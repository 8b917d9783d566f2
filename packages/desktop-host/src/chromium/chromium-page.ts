import type { HostMenu, HostPage, MessageSender, PageEvents } from "../desktop-host.ts";
import { LoadError } from "../desktop-host.ts";
import { Events, wasCancelled } from "../shared/events.ts";
import { getErrorMessage, throughJson } from "../shared/json.ts";
import type { MessageHandlers } from "../shared/message-handlers.ts";
import { toAddress, toPageUrl } from "./addresses.ts";
import { ChromiumTooltip, type TooltipFrame } from "./chromium-tooltip.ts";
import { type EditCommand, pressEditKey } from "./edit-keys.ts";
import { PageBridge } from "./page-bridge.ts";
import { PageLoad } from "./page-load.ts";
import type { ProtocolSession } from "./protocol.ts";
import type { NavigatedFrame } from "./protocol-types.ts";
import type { SharedStorage } from "./shared-storage.ts";
import { ViewHistory } from "./view-history.ts";
import type { DocumentStart, SynchronousAnswer, SynchronousRequest } from "./wire.ts";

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
  remove(): void;
  showContextMenu(menu: HostMenu, x: number, y: number): void;
  toggleDeveloperTools(): void;
  /** Has the strip loaded that the page may later draw into. */
  prepareTooltip(): void;
}

/** A command that waits longer than this for its page, in milliseconds, is no longer meant. */
const focusLimit = 1000;

/** What one view shows in Chromium. */
export class ChromiumPage extends Events<PageEvents> implements HostPage {
  readonly bridge = new PageBridge();
  readonly #services: PageServices;
  readonly #frame: PageFrame;
  /** The site that the browser knows the page by. */
  readonly origin: string;
  readonly #history = new ViewHistory();
  #session: ProtocolSession | null = null;
  #load: PageLoad | null = null;
  #tooltip: ChromiumTooltip | null = null;
  #url = "";
  #documentId: string | null = null;
  /** What the next document finds as its history entry's state. */
  #startState: unknown = null;
  /** Whether keys go to the page just now: a menu of the window takes them for a while. */
  #isActive = false;
  #onActive: { action: () => void; until: number } | null = null;
  #isDestroyed = false;
  #isCrashed = false;

  constructor(services: PageServices, frame: PageFrame, origin: string) {
    super();
    this.#services = services;
    this.#frame = frame;
    this.origin = origin;
    this.#listenToBridge();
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

  /** Presses the command's keys in the page, as soon as the menu has given back the focus. */
  edit(command: EditCommand): void {
    const press = () => this.#session && pressEditKey(this.#session, command);
    if (this.#isActive) press();
    else this.#onActive = { action: press, until: Date.now() + focusLimit };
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
      whileCurrent(() => this.#finishLoad()),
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
  admitDocument(url: string, loaderId: string): boolean {
    const address = toAddress(url);
    if (this.#load?.isFor(url)) this.#load.loaderId = loaderId;
    else if (url !== this.#url.split("#", 1)[0] && !this.#mayLeave(address)) return false;
    const { current } = this.#history;
    this.#startState = current?.address.split("#", 1)[0] === address ? current.state : null;
    return true;
  }

  /** Whether the browser loads this from the page's own site. */
  owns(url: string): boolean {
    return url.startsWith(`${this.origin}/`);
  }

  /** The document's isolation policy; only documents with the same one can reach each other. */
  isolation: string | null = null;

  failDocument(loaderId: string, message: string): void {
    if (this.#load?.loaderId !== loaderId) return;
    this.#load.fail(message);
    this.#load = null;
  }

  answerSynchronously(request: SynchronousRequest): SynchronousAnswer {
    if (request.type === "start") {
      const start: DocumentStart = {
        storage: this.#services.storage.entries(),
        state: this.#startState,
      };
      return { value: start };
    }
    if (request.type === "openTooltip") return { value: this.#openTooltip(request.frameName) };
    try {
      const { channel, values } = request;
      return {
        value: this.#services.messages.answerSynchronously(this.#sender(), channel, values),
      };
    } catch (error) {
      return { error: getErrorMessage(error) };
    }
  }

  /** Answers whether the shell allows it. */
  #openTooltip(frameName: string): boolean {
    this.emit("windowRequested", {
      address: "about:blank",
      frameName,
      allowTooltip: ({ height }) => {
        this.#tooltip = new ChromiumTooltip(this.#frame, height);
      },
    });
    const tooltip = this.#tooltip;
    if (!tooltip) return false;
    tooltip.on("closed", () => {
      this.#tooltip = null;
      this.bridge.post({ type: "tooltipClosed" });
    });
    this.emit("tooltipOpened", tooltip);
    return true;
  }

  #sender(): MessageSender {
    // Frames inside the page have no line to the host.
    return { page: this, isMainFrame: true, address: this.address };
  }

  #mayLeave(address: string): boolean {
    return !wasCancelled(({ cancel }) => this.emit("navigationRequested", { address, cancel }));
  }

  #showDocument({ url, urlFragment = "", loaderId }: NavigatedFrame): void {
    // After a failed load the browser shows a page of its own.
    if (!this.owns(url)) return;
    this.#url = url + urlFragment;
    this.#documentId = loaderId;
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

  #listenToBridge(): void {
    const { bridge } = this;
    bridge.on("request", ({ id, channel, values }) => {
      this.#services.messages.request(this.#sender(), channel, values).then(
        (value) => bridge.post({ type: "answer", id, value }),
        (error) => bridge.post({ type: "failure", id, error: getErrorMessage(error) }),
      );
    });
    bridge.on("send", ({ channel, values }) => {
      this.#services.messages.receive(this.#sender(), channel, values);
    });
    bridge.on("store", ({ key, value }) => this.#services.store(this, key, value));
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
    bridge.on("closeTooltip", () => this.#tooltip?.close());
    bridge.on("openWindow", ({ address, frameName }) => {
      this.emit("windowRequested", {
        address: toAddress(address),
        frameName,
        allowTooltip: () => {},
      });
    });
    bridge.on("key", ({ press, handled }) => {
      this.emit("keyPressed", press);
      if (!handled) this.#services.pressKey(press);
    });
    bridge.on("rightButton", () => this.emit("rightButtonPressed", undefined));
    bridge.on("contextMenu", ({ request: { x, y, linkAddress, ...request } }) => {
      this.emit("contextMenuRequested", {
        ...request,
        linkAddress: toAddress(linkAddress),
        show: (menu) => this.#frame.showContextMenu(menu, x, y),
      });
    });
    bridge.on("focus", ({ hasFocus }) => {
      this.#isActive = hasFocus;
      if (!hasFocus) return;
      this.#services.focusedPage = this;
      if (this.#onActive && Date.now() < this.#onActive.until) this.#onActive.action();
      this.#onActive = null;
    });
  }
}
