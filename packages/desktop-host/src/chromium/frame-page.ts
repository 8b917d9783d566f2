import type { Size } from "../desktop-host.ts";
import { Events } from "../shared/events.ts";
import { hasDisplay } from "../system/display.ts";
import { FRAME_ORIGIN } from "./addresses.ts";
import type { ProtocolSession } from "./protocol.ts";
import type { Bounds } from "./protocol-types.ts";
import { BINDING_NAME, type FrameCommands, type FrameMessage } from "./wire.ts";

type FrameEvents = {
  [Type in FrameMessage["type"]]: Extract<FrameMessage, { type: Type }>;
};

/** What the desktop may add above a window, in device-independent pixels; it does not tell. */
const TITLE_BAR_HEIGHT = 40;

/** The page that fills a window of the browser and holds its views, menus and messages. */
export class FramePage extends Events<FrameEvents> {
  readonly session: ProtocolSession;
  readonly #browser: ProtocolSession;
  readonly #targetId: string;
  /** The developer tools' windows by the frame that they belong to. */
  readonly #developerTools = new Map<string, string>();
  #windowId = 0;
  #size: Size = { width: 0, height: 0 };

  constructor(browser: ProtocolSession, session: ProtocolSession, targetId: string) {
    super();
    this.#browser = browser;
    this.session = session;
    this.#targetId = targetId;
    session.on("Runtime.bindingCalled", ({ payload }) => {
      const message: FrameMessage = JSON.parse(payload);
      this.emit(message.type, message as never);
    });
    this.on("resized", ({ width, height }) => {
      this.#size = { width, height };
    });
  }

  /** The room for views. */
  get size(): Size {
    return this.#size;
  }

  /** Loads the page; nothing else may be asked of it before. */
  async load(): Promise<void> {
    const { session } = this;
    session.post("Page.enable");
    session.post("Inspector.enable");
    session.post("Runtime.enable");
    session.post("Runtime.addBinding", { name: BINDING_NAME });
    session.post("Target.setAutoAttach", {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: "iframe" }],
    });
    session.post("Runtime.runIfWaitingForDebugger");
    const window = this.#browser.send("Browser.getWindowForTarget", { targetId: this.#targetId });
    const ready = new Promise<void>((resolve) => {
      // That is the last thing that the page's script does.
      const stop = this.on("theme", () => {
        stop();
        resolve();
      });
    });
    // The browser may have tried to load the page before the host could answer.
    await session.send("Page.navigate", { url: `${FRAME_ORIGIN}/` });
    await ready;
    this.#windowId = (await window).windowId;
    // Only a page that was used may ask before its window closes.
    await session.evaluate("0", { userGesture: true });
  }

  call<Name extends keyof FrameCommands>(
    name: Name,
    ...values: Parameters<FrameCommands[Name]>
  ): Promise<unknown> {
    // The browser lets only a page that is in use write to the clipboard.
    const userGesture = name === "writeClipboard";
    return this.session.evaluate(toExpression(name, values), { userGesture });
  }

  /** Makes room for a view and answers the browser's name for its frame. */
  async createView(number: number): Promise<string> {
    const { result } = await this.session.send("Runtime.evaluate", {
      expression: toExpression("createView", [number]),
    });
    const { objectId = "" } = result;
    const { node } = await this.session.send("DOM.describeNode", { objectId });
    // Else the browser would keep the element after its view is gone.
    this.session.post("Runtime.releaseObject", { objectId });
    return node.frameId ?? "";
  }

  async toggleDeveloperTools(frameId: string): Promise<void> {
    const opened = this.#developerTools.get(frameId);
    this.#developerTools.delete(frameId);
    // Fails when the user closed them himself.
    const wasOpen =
      opened !== undefined &&
      (await this.#browser.send("Target.closeTarget", { targetId: opened }).then(
        () => true,
        () => false,
      ));
    if (wasOpen) return;
    const { targetId } = await this.#browser.send("Target.openDevTools", { targetId: frameId });
    this.#developerTools.set(frameId, targetId);
  }

  /** Gives the window a size, or the whole screen when that has no room for it. */
  async resize({ width, height }: Size): Promise<void> {
    if (!hasDisplay()) return this.setBounds({ width, height });
    const room = await this.session.evaluate("[screen.availWidth, screen.availHeight]");
    const [availableWidth = 0, availableHeight = 0] = Array.isArray(room) ? room : [];
    const fits = width <= availableWidth && height + TITLE_BAR_HEIGHT <= availableHeight;
    this.setBounds(fits ? { width, height } : { windowState: "maximized" });
  }

  setBounds(bounds: Bounds): void {
    this.#browser.post("Browser.setWindowBounds", { windowId: this.#windowId, bounds });
  }

  async getBounds(): Promise<Bounds> {
    const targetId = this.#targetId;
    return (await this.#browser.send("Browser.getWindowForTarget", { targetId })).bounds;
  }
}

function toExpression(name: keyof FrameCommands, values: readonly unknown[]): string {
  return `frameCommands.${name}(${values.map((value) => JSON.stringify(value)).join(",")})`;
}
