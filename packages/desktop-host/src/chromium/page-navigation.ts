import { LoadError, type PageEvents } from "../desktop-host.ts";
import { toAddress, toPageUrl } from "./addresses.ts";
import type { PageBridge } from "./page-bridge.ts";
import { PageLoad } from "./page-load.ts";
import type { NavigatedFrame } from "./protocol-types.ts";
import { ViewHistory } from "./view-history.ts";

export interface PageNavigationOptions {
  /** The site that the browser knows the page by. */
  origin: string;
  bridge: PageBridge;
  /** Has the view load an address of the page's site; throws when it is gone. */
  loadUrl: (url: string) => void;
  /** Asks the shell whether the page may go where it wants to. */
  mayLeave: (address: string) => boolean;
  onNavigated: (navigation: PageEvents["navigated"]) => void;
}

/** Which document a page shows: by the shell's order, by the page's own wish, or by a step back. */
export class PageNavigation {
  readonly #options: PageNavigationOptions;
  readonly #history = new ViewHistory();
  #load: PageLoad | null = null;
  /** What the page downloads: the browser asks for it as if it were the next document. */
  #download = "";
  #url = "";
  #documentId: string | null = null;
  /** What the next document finds as its history entry's state. */
  #startState: unknown = null;

  constructor(options: PageNavigationOptions) {
    this.#options = options;
    this.#followBridge();
  }

  get address(): string {
    return toAddress(this.#url);
  }

  get documentId(): string | null {
    return this.#documentId;
  }

  canStep(offset: number): boolean {
    return this.#history.canStep(offset);
  }

  clearHistory(): void {
    this.#history.clear();
  }

  async load(address: string): Promise<void> {
    const url = toPageUrl(address, this.#options.origin);
    if (!url) throw new LoadError(`A view cannot show ${address}.`, false);
    this.#load?.abort();
    this.#options.loadUrl(url);
    this.#load = new PageLoad(url);
    await this.#load.done;
  }

  /** Nothing more will come of the load that is under way. */
  abort(): void {
    this.#load?.abort();
    this.#load = null;
  }

  step(offset: number): void {
    const entry = this.#history.step(offset);
    if (!entry) return;
    if (entry.documentId !== this.#documentId) {
      // Whoever waits for a load hears of its failure; a step back has nobody who waits.
      this.load(entry.address).catch(() => {});
      return;
    }
    const address = toPageUrl(entry.address, this.#options.origin) ?? "";
    this.#options.bridge.post({ type: "historyEntry", address, state: entry.state });
  }

  /**
   * Decides whether the browser may replace the document; null when it may not. What the shell ordered
   * and a reload pass; the shell is asked about everything that the page itself does.
   */
  admitDocument(url: string): "document" | "download" | null {
    if (url === this.#download) {
      this.#download = "";
      return "download";
    }
    const address = toAddress(url);
    if (this.#load?.isFor(url)) this.#load.isRequested = true;
    else if (url !== this.#url.split("#", 1)[0] && !this.#options.mayLeave(address)) return null;
    const { current } = this.#history;
    this.#startState = current?.address.split("#", 1)[0] === address ? current.state : null;
    return "document";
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

  /** What the document finds as its history entry's state; it may ask before the browser has told of it. */
  async getStartState(): Promise<unknown> {
    if (this.#documentId === null) await this.#load?.shown;
    return this.#startState;
  }

  /** The browser shows another document. */
  showDocument({ url, urlFragment = "", loaderId }: NavigatedFrame): void {
    if (this.#load?.isRequested) this.#load.show();
    // The browser shows a page of its own when it refuses a document.
    if (!url.startsWith(`${this.#options.origin}/`)) {
      if (this.#load?.isShown) this.#load.failure = "The browser refused the document.";
      return;
    }
    this.#url = url + urlFragment;
    this.#documentId = loaderId;
    const { address } = this;
    const entry = { address, state: this.#startState, documentId: loaderId };
    if (this.#history.current?.address === address) this.#history.replace(entry);
    else this.#history.push(entry);
    this.#options.onNavigated({ address, withinDocument: false });
  }

  /** The document has another address now. */
  moveWithin(url: string): void {
    this.#url = url;
    // A load that only changes the fragment brings no new document.
    if (this.#load?.url === url) this.#finishLoad();
    this.#options.onNavigated({ address: this.address, withinDocument: true });
  }

  /** The document is there with all that belongs to it. */
  completeDocument(): void {
    if (this.#load?.isShown) this.#finishLoad();
  }

  #finishLoad(): void {
    this.#load?.finish();
    this.#load = null;
  }

  /** What the page does to its history and its address. */
  #followBridge(): void {
    const { bridge, mayLeave, onNavigated } = this.#options;
    bridge.on("history", ({ change, state }) => {
      const { address } = this;
      this.#history[change]({ address, state, documentId: this.#documentId ?? "" });
      onNavigated({ address, withinDocument: true });
    });
    bridge.on("historyStep", ({ offset }) => this.step(offset));
    bridge.on("navigate", ({ address: url }) => {
      const address = toAddress(url);
      if (mayLeave(address)) this.load(address).catch(() => {});
    });
    bridge.on("download", ({ address }) => {
      this.#download = address.split("#", 1)[0] ?? "";
    });
  }
}
