import { type HostMenu, type HostPage, LoadError, type PageEvents } from "../desktop-host.ts";
import { Events, wasCancelled } from "../shared/events.ts";
import type { MessageHandlers } from "../shared/message-handlers.ts";
import { throughJson } from "../shared/through-json.ts";
import { checkHeldClick, type SynchronousRequest } from "./bridge-messages.ts";
import { isPasteKey } from "./browser-keys.ts";
import type { TooltipFrame } from "./chromium-tooltip.ts";
import { type EditCommand, EditKeys, repeatClick, typeKey } from "./edit-keys.ts";
import type { KeyQueue } from "./key-queue.ts";
import { PageBridge } from "./page-bridge.ts";
import { PageNavigation } from "./page-navigation.ts";
import { PageRelay } from "./page-relay.ts";
import type { ProtocolSession } from "./protocol.ts";
import type { SharedStorage } from "./shared-storage.ts";
import type { HeldKey, SynchronousAnswer } from "./wire.ts";

/** A focus that takes longer is not on its way any more, in milliseconds. */
const FOCUS_TIME = 200;

/** What one message holds of a text that is pasted, in UTF-16 code units. */
const PASTED_PIECE = 1_000_000;

/** What all pages share. */
export interface PageServices {
  readonly messages: MessageHandlers;
  readonly storage: SharedStorage;
  readonly keys: KeyQueue;
  readonly zoomFactor: number;
  /** Has the browser follow the shell's rule for the page as it is now. */
  applyPermissions(page: ChromiumPage): void;
  /** A key that the page made no use of. */
  pressKey(press: PageEvents["keyPressed"]): unknown;
  /** Tells the other views of a change in the shared storage. */
  store(source: ChromiumPage, key: string | null, value: string | null): void;
}

/** What a page asks of the view that shows it. */
export interface PageFrame extends TooltipFrame {
  readonly isVisible: boolean;
  load(url: string): void;
  /** `isLost` when the browser may take the page for the focused one though it is not. */
  focus(isLost: boolean): void;
  /** The page has got the focus; resolves when the window knows. */
  noteFocus(): Promise<unknown>;
  remove(): void;
  showContextMenu(menu: HostMenu, x: number, y: number): void;
  toggleDeveloperTools(): void;
  isInUse(): Promise<boolean>;
  /** Has the strip loaded that the page may later draw into. */
  prepareTooltip(): void;
}

/** What one view shows in Chromium. */
export class ChromiumPage extends Events<PageEvents> implements HostPage {
  readonly bridge = new PageBridge();
  readonly navigation: PageNavigation;
  readonly #services: PageServices;
  readonly #frame: PageFrame;
  /** The site that the browser knows the page by. */
  readonly origin: string;
  /** The document's isolation policy; only documents with the same one can reach each other. */
  isolation: string | null = null;
  readonly #relay: PageRelay;
  readonly #editKeys = new EditKeys();
  #session: ProtocolSession | null = null;
  /** When the page was last given the focus, 0 when it has lost it since. */
  #focusAsked = 0;
  /** How many keys the page had passed on when it last asked for its own. */
  #passedKeys = 0;
  #isDestroyed = false;
  #isCrashed = false;

  constructor(services: PageServices, frame: PageFrame, origin: string) {
    super();
    this.#services = services;
    this.#frame = frame;
    this.origin = origin;
    this.#relay = new PageRelay(this, services, frame);
    this.navigation = new PageNavigation({
      origin,
      bridge: this.bridge,
      loadUrl: (url) => {
        if (this.#isDestroyed) throw new LoadError("The page was closed.", true);
        frame.load(url);
      },
      mayLeave: (address) =>
        !wasCancelled(({ cancel }) => this.emit("navigationRequested", { address, cancel })),
      onNavigated: (navigation) => this.#noteNavigation(navigation),
    });
    this.bridge.on("focus", ({ isTaken }) => {
      if (!isTaken || !services.keys.takeBack(this)) this.claimFocus();
    });
    this.bridge.on("blur", () => this.#loseFocus());
    this.bridge.on("heldKey", ({ key }) => {
      // A page that could have "paste" typed would read the clipboard.
      if (!isPasteKey(key.press, key.keyCode)) services.keys.add(key, this);
    });
    this.bridge.on("copied", ({ text }) => services.keys.noteCopy(text));
    this.bridge.on("clickHeld", ({ id, time }) => {
      // Something else may lie before the page once it is its turn.
      const take = () => this.hasFocus && this.#repeatClick(id);
      if (this.hasFocus) services.keys.addTurn({ time, take });
      // The keys that the page has passed on are for another one.
      else void this.#repeatClick(id);
    });
    this.bridge.on("wantKeys", ({ passed, offer }) => {
      this.#passedKeys = passed;
      void services.keys.deliver(this, offer);
    });
  }

  get address(): string {
    return this.navigation.address;
  }

  get documentId(): string | null {
    return this.navigation.documentId;
  }

  get isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  get isCrashed(): boolean {
    return this.#isCrashed;
  }

  get hasFocus(): boolean {
    return this.#services.keys.page === this;
  }

  get isVisible(): boolean {
    return this.#frame.isVisible;
  }

  get canGoBack(): boolean {
    return this.navigation.canStep(-1);
  }

  get canGoForward(): boolean {
    return this.navigation.canStep(1);
  }

  get zoomFactor(): number {
    return this.#services.zoomFactor;
  }

  load(address: string): Promise<void> {
    return this.navigation.load(address);
  }

  focus(): void {
    this.#services.keys.isFixed = false;
    this.takeKeys();
  }

  /** Gives the page the focus unless it has it. */
  takeKeys(): void {
    // To have it given once more, the page would lose it for a moment, and a key pressed then.
    if (this.hasFocus && this.#editKeys.hasFocus) return;
    this.#services.keys.give(this);
    const isLost = Date.now() - this.#focusAsked > FOCUS_TIME;
    if (isLost) this.#focusAsked = Date.now();
    this.#frame.focus(isLost);
  }

  /** Gives the page the focus again that another one has taken by itself. */
  regainFocus(): void {
    this.#frame.focus(true);
  }

  /** The page has the focus, whoever gave it. */
  claimFocus(): void {
    this.#services.keys.noteFocus(this, this.#frame.noteFocus());
    this.#editKeys.setFocus(true);
  }

  /** Resolves when the host has all keys that the page passed on. */
  async waitForKeys(): Promise<void> {
    await this.#session?.evaluate("0");
  }

  /** Resolves when the page has the key, or has given it back because it just lost the focus. */
  async type(key: HeldKey): Promise<void> {
    if (key.press.key !== "Paste") await (this.#session && typeKey(this.#session, key));
    else this.#paste(key.text);
    // The page may end meanwhile.
    await Promise.allSettled([this.waitForKeys()]);
  }

  /** Has the page say when it is ready for the next key. */
  offerKeys(offer: number): void {
    this.bridge.post({ type: "offerKeys", offer });
  }

  /** Has the page pass on the keys that still reach it. */
  holdKeys(): void {
    this.bridge.post({ type: "holdKeys" });
  }

  /** The page may answer keys by itself again. */
  releaseKeys(): void {
    this.bridge.post({ type: "releaseKeys", passed: this.#passedKeys });
  }

  close(): void {
    if (this.#isDestroyed) return;
    this.#frame.remove();
    this.end();
  }

  goBack(): void {
    this.navigation.step(-1);
  }

  goForward(): void {
    this.navigation.step(1);
  }

  clearHistory(): void {
    this.navigation.clearHistory();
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

  isInUse(): Promise<boolean> {
    return this.#frame.isInUse();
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
      whileCurrent(({ frame }) => frame.id === frameId && this.navigation.showDocument(frame)),
    );
    session.on(
      "Page.navigatedWithinDocument",
      whileCurrent(({ url }) => this.navigation.moveWithin(url)),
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
      whileCurrent(() => this.navigation.completeDocument()),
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
    this.navigation.abort();
    if (this.hasFocus) {
      this.#services.keys.isFixed = false;
      this.#services.keys.give(null);
    }
    this.#loseFocus();
    this.emit("destroyed", undefined);
  }

  /** Whether the browser loads this from the page's own site. */
  owns(url: string): boolean {
    return url.startsWith(`${this.origin}/`);
  }

  async answerSynchronously(request: SynchronousRequest): Promise<SynchronousAnswer> {
    return this.#relay.answerSynchronously(request, await this.navigation.getStartState());
  }

  /** The browser takes no message of 100 MB. All pieces go at once, so that no key gets between them. */
  #paste(text: string): void {
    for (let from = 0; from < text.length; from += PASTED_PIECE) {
      const end = from + PASTED_PIECE;
      this.bridge.post({
        type: "paste",
        text: text.slice(from, end),
        isLast: end >= text.length,
      });
    }
  }

  async #repeatClick(id: number): Promise<void> {
    const click = checkHeldClick(await this.bridge.ask({ type: "returnClick", id }));
    if (click && this.#session) await repeatClick(this.#session, click);
  }

  #noteNavigation(navigation: PageEvents["navigated"]): void {
    if (!navigation.withinDocument) {
      // A document tells when it gets the focus.
      this.#loseFocus();
      this.#isCrashed = false;
      this.#services.applyPermissions(this);
    }
    this.emit("navigated", navigation);
  }

  #loseFocus(): void {
    this.#focusAsked = 0;
    this.#editKeys.setFocus(false);
    this.#services.keys.noteLoss(this);
  }

  #crash(): void {
    this.#isCrashed = true;
    this.navigation.abort();
    this.emit("processGone", { reason: "crashed" });
  }
}
