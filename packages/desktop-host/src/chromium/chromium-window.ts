import { getErrorMessage } from "@sievelab/shared";
import type { HostWindow, Size, WindowEvents, WindowOptions } from "../desktop-host.ts";
import { Events, wasCancelled } from "../shared/events.ts";
import { canRestoreWindows } from "../system/display.ts";
import type { ChromiumPage } from "./chromium-page.ts";
import type { ChromiumView } from "./chromium-view.ts";
import type { FramePage } from "./frame-page.ts";
import type { KeyQueue } from "./key-queue.ts";
import type { ProtocolSession } from "./protocol.ts";
import type { FrameCommands } from "./wire.ts";

/** What a window asks of the host. */
export interface WindowServices {
  readonly keys: KeyQueue;
  /** Prepares the process that is about to show the view's next document. */
  connectPage(view: ChromiumView, session: ProtocolSession, frameId: string): Promise<void>;
  /** Answers the address under which the framing page finds the icon. */
  addIcon(path: string): string;
  onClosed(window: ChromiumWindow): void;
  /** The window went though nobody closed it. */
  onVanished(): void;
}

/** Most windows that hide are about to close; these need not shrink into the task bar before. */
const HIDE_DELAY = 300;

/** A window of the browser that shows only the framing page. */
export class ChromiumWindow extends Events<WindowEvents> implements HostWindow {
  readonly frame = null;
  readonly #services: WindowServices;
  readonly page: Promise<FramePage>;
  /** Every view that has a frame here, with the browser's name for it; null once all is gone. */
  readonly #frames = new Map<ChromiumView, Promise<string | null>>();
  readonly #viewsByFrame = new Map<string, ChromiumView>();
  #contentSize: Size;
  #isDestroyed = false;
  #isVisible = false;
  wasShown = false;
  #isMinimised = false;
  #hiding: NodeJS.Timeout | undefined;

  constructor(services: WindowServices, page: Promise<FramePage>, options: WindowOptions) {
    super();
    this.#services = services;
    this.page = page;
    const { width, height } = options;
    this.#contentSize = { width, height };
    this.#withPage((frame) => {
      this.#listen(frame);
      return frame.resize({ width, height });
    });
    this.setTitle(options.title);
    if (options.icon) this.tell("setIcon", services.addIcon(options.icon));
    if (options.backgroundColor) this.setBackgroundColor(options.backgroundColor);
    this.tell("setLeastSize", options.minWidth, options.minHeight);
  }

  get isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  get isVisible(): boolean {
    return this.#isVisible;
  }

  get isMinimised(): boolean {
    return this.#isVisible && this.#isMinimised;
  }

  get contentSize(): Size {
    return this.#contentSize;
  }

  addView(view: ChromiumView, place: "top" | "bottom"): void {
    if (!this.#frames.has(view)) this.#makeFrame(view);
    this.tell("stackView", view.number, place);
  }

  removeView(view: ChromiumView): void {
    view.setVisible(false);
  }

  show(): void {
    clearTimeout(this.#hiding);
    this.#isVisible = true;
    this.wasShown = true;
    this.restore();
    this.#withPage((frame) => {
      frame.session.post("Page.bringToFront");
      frame.emit("raised", { type: "raised" });
    });
  }

  hide(): void {
    this.#isVisible = false;
    clearTimeout(this.#hiding);
    if (canRestoreWindows()) this.#hiding = setTimeout(() => this.minimise(), HIDE_DELAY);
  }

  restore(): void {
    // A window that is maximised must stay so.
    if (this.#isMinimised) this.#withPage((frame) => frame.setBounds({ windowState: "normal" }));
  }

  minimise(): void {
    this.#withPage((frame) => frame.setBounds({ windowState: "minimized" }));
  }

  toggleFullScreen(): void {
    this.#withPage(async (frame) => {
      const { windowState } = await frame.getBounds();
      frame.setBounds({ windowState: windowState === "fullscreen" ? "normal" : "fullscreen" });
    });
  }

  holdKeys(page: ChromiumPage | null): void {
    const { keys } = this.#services;
    keys.isFixed = true;
    if (page) page.takeKeys();
    else {
      keys.give(null);
      this.tell("leaveViews");
    }
  }

  finishKeys(asking: ChromiumPage): Promise<void> {
    return this.#services.keys.finish(asking);
  }

  async noteFocus(view: ChromiumView): Promise<void> {
    await (await this.page).call("noteFocus", view.number);
  }

  setEnabled(enabled: boolean): void {
    this.tell("setEnabled", enabled);
  }

  setTitle(title: string): void {
    this.tell("setTitle", title);
  }

  setBackgroundColor(color: string): void {
    this.tell("setBackground", toCssColor(color));
  }

  destroy(): void {
    if (this.#isDestroyed) return;
    this.#withPage((frame) => frame.session.post("Page.close"));
    this.end();
  }

  /** The window is gone, or about to go. */
  end(): void {
    if (this.#isDestroyed) return;
    clearTimeout(this.#hiding);
    this.#isDestroyed = true;
    this.#isVisible = false;
    for (const view of [...this.#frames.keys()]) view.page.close();
    this.emit("closed", undefined);
    this.#services.onClosed(this);
  }

  /** Has the framing page do something whose result nobody needs. */
  tell<Name extends keyof FrameCommands>(
    name: Name,
    ...values: Parameters<FrameCommands[Name]>
  ): void {
    this.#withPage((frame) => frame.call(name, ...values));
  }

  get pages(): ChromiumPage[] {
    return [...this.#frames.keys()].map((view) => view.page);
  }

  findView(frameId: string): ChromiumView | null {
    return this.#viewsByFrame.get(frameId) ?? null;
  }

  async loadView(view: ChromiumView, url: string): Promise<void> {
    // The browser names the frame before the document is asked for, or nobody would know whose it is.
    await this.#frames.get(view);
    this.tell("loadView", view.number, url);
  }

  /** Ends the view's page, also when it hangs. */
  async dropView(view: ChromiumView): Promise<void> {
    this.removeView(view);
    this.tell("removeView", view.number);
    const frameId = await this.#frames.get(view);
    this.#frames.delete(view);
    if (frameId) this.#viewsByFrame.delete(frameId);
  }

  /** The browser tells the framing page of every click and key in a view; no page can feign them. */
  async isInUse(): Promise<boolean> {
    const { session } = await this.page;
    return (await session.evaluate("navigator.userActivation.isActive")) === true;
  }

  async toggleDeveloperTools(view: ChromiumView): Promise<void> {
    const frameId = await this.#frames.get(view);
    this.#withPage((frame) => frameId && frame.toggleDeveloperTools(frameId));
  }

  #makeFrame(view: ChromiumView): void {
    const making = this.page.then(async (frame) => {
      const frameId = await frame.createView(view.number);
      this.#viewsByFrame.set(frameId, view);
      return frameId;
    });
    this.#frames.set(
      view,
      making.catch(() => null),
    );
    view.enter(this);
  }

  #listen(frame: FramePage): void {
    const { session } = frame;
    let isClosing = false;
    void session.ended.then(() => {
      if (isClosing) this.end();
      else if (!this.#isDestroyed) this.#services.onVanished();
    });
    session.on("Target.attachedToTarget", async ({ sessionId, targetInfo }) => {
      const process = session.openChild(sessionId);
      const view = this.findView(targetInfo.targetId);
      try {
        if (view) await this.#services.connectPage(view, process, targetInfo.targetId);
      } catch (error) {
        view?.page.navigation.fail(getErrorMessage(error));
      }
      process.post("Runtime.runIfWaitingForDebugger");
    });
    session.on("Page.javascriptDialogOpening", ({ type }) => {
      const mayClose =
        this.#isDestroyed || !wasCancelled((event) => this.emit("closeRequested", event));
      isClosing = type === "beforeunload" && mayClose;
      session.post("Page.handleJavaScriptDialog", { accept: isClosing });
    });
    frame.on("moved", () => this.emit("moved", undefined));
    frame.on("minimised", ({ isMinimised }) => {
      this.#isMinimised = isMinimised;
      // The browser would take the window for one without the focus, and drop its keys.
      if (this.#isVisible && !isMinimised) session.post("Page.bringToFront");
    });
    const resize = (size: Size) => {
      this.#contentSize = size;
      this.emit("resized", undefined);
    };
    frame.on("resized", ({ width, height }) => resize({ width, height }));
    resize(frame.size);
  }

  /** Does something in the browser, in the order of the calls; a window that is gone needs nothing. */
  #withPage(action: (frame: FramePage) => unknown): void {
    this.page.then((frame) => action(frame)).catch(() => {});
  }
}

/** "#aarrggbb" in the order that style sheets know. */
function toCssColor(color: string): string {
  return color.length === 9 ? `#${color.slice(3)}${color.slice(1, 3)}` : color;
}
