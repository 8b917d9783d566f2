/*
 * From its construction on, it listens to the page's bridge and turns what arrives there into
 * calls to the shell's services, events on the page, or replies posted back over the bridge.
 * Requests the page's script has to wait for take another way: they come in through
 * `answerSynchronously`, whose result is the reply itself. The two ways meet at the tooltip, which
 * a synchronous request opens and a bridge event closes.
 */
import { getErrorMessage } from "@sievelab/shared";
import type { MessageSender } from "../desktop-host.ts";
import { toAddress } from "./addresses.ts";
import type { SynchronousRequest } from "./bridge-messages.ts";
import { isEditingKey } from "./browser-keys.ts";
import type { ChromiumPage, PageFrame, PageServices } from "./chromium-page.ts";
import { ChromiumTooltip } from "./chromium-tooltip.ts";
import type { SynchronousAnswer } from "./wire.ts";

/** Carries a page's messages to the shell, and what its script noticed to the page's listeners. */
export class PageRelay {
  readonly #page: ChromiumPage;
  readonly #services: PageServices;
  readonly #frame: PageFrame;
  #tooltip: ChromiumTooltip | null = null;

  constructor(page: ChromiumPage, services: PageServices, frame: PageFrame) {
    this.#page = page;
    this.#services = services;
    this.#frame = frame;
    this.#relayMessages();
    this.#relayEvents();
  }

  /** `startState` is what the new document finds as its history entry's state. */
  async answerSynchronously(
    request: SynchronousRequest,
    startState: unknown,
  ): Promise<SynchronousAnswer> {
    const { storage, messages } = this.#services;
    try {
      switch (request.type) {
        case "start":
          return { value: { storage: storage.entries(), state: startState } };
        case "openTooltip":
          return { value: this.#openTooltip(request.frameName) };
        case "message":
          // Without the await, a rejection would slip past the catch below, and the promise itself
          // would end up in the answer.
          return {
            value: await messages.answerSynchronously(
              this.#sender,
              request.channel,
              request.values,
            ),
          };
      }
    } catch (error) {
      return { error: getErrorMessage(error) };
    }
  }

  /**
   * Built anew for each message, so the address is the one the page has at that moment.
   */
  get #sender(): MessageSender {
    // Frames inside the page have no line to the host.
    return { page: this.#page, isMainFrame: true, address: this.#page.address };
  }

  #relayMessages(): void {
    const { bridge } = this.#page;
    const { messages } = this.#services;
    bridge.on("request", ({ id, channel, values }) => {
      // The id goes back with the answer or the failure, so requests may finish in any order.
      messages.request(this.#sender, channel, values).then(
        (value) => bridge.post({ type: "answer", id, value }),
        (error) => bridge.post({ type: "failure", id, error: getErrorMessage(error) }),
      );
    });
    bridge.on("send", ({ channel, values }) => messages.receive(this.#sender, channel, values));
    bridge.on("store", ({ key, value }) => this.#services.store(this.#page, key, value));
  }

  #relayEvents(): void {
    const page = this.#page;
    page.bridge.on("key", ({ press, handled }) => {
      // Listeners hear of every press, even one the page handled or an editing key; only the
      // shell's own keys are filtered.
      page.emit("keyPressed", press);
      // The browser answers these itself. A page that could have "paste" run would read the clipboard.
      if (!handled && !isEditingKey(press)) this.#services.pressKey(press);
    });
    page.bridge.on("rightButton", () => page.emit("rightButtonPressed", undefined));
    page.bridge.on("filesDropped", ({ count }) => {
      // The bridge tells only how many files fell. Their paths are looked up afterwards, so the
      // event comes later, and not at all if that fails.
      page.bridge.readDroppedPaths(count).then(
        (paths) => page.emit("filesDropped", { paths }),
        (error) => console.warn("Dropped files could not be found.", error),
      );
    });
    page.bridge.on("contextMenu", ({ request: { x, y, linkAddress, ...request } }) => {
      page.emit("contextMenuRequested", {
        ...request,
        linkAddress: toAddress(linkAddress),
        // Keeps the place of the click, so a listener may show its menu later.
        show: (menu) => this.#frame.showContextMenu(menu, x, y),
      });
    });
    page.bridge.on("openWindow", ({ address, frameName }) => {
      // Windows asked for this way cannot become tooltips, so a listener's permission has no
      // effect here.
      const allowTooltip = () => {};
      page.emit("windowRequested", { address: toAddress(address), frameName, allowTooltip });
    });
    page.bridge.on("closeTooltip", () => this.#tooltip?.close());
  }

  /** Answers whether the shell allows it. */
  #openTooltip(frameName: string): boolean {
    const page = this.#page;
    let tooltip: ChromiumTooltip | null = null;
    // A listener has to call this before `emit` returns, since the answer to the page is read
    // right after it.
    const allowTooltip = ({ height }: { height: number }) => {
      tooltip = new ChromiumTooltip(this.#frame, height, () => {
        this.#tooltip = null;
        page.bridge.post({ type: "tooltipClosed" });
      });
    };
    page.emit("windowRequested", { address: "about:blank", frameName, allowTooltip });
    this.#tooltip = tooltip;
    if (tooltip) page.emit("tooltipOpened", tooltip);
    return tooltip !== null;
  }
}
