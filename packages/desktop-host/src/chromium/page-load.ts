import { LoadError } from "../desktop-host.ts";

/** One load that the shell ordered, from the order to the loaded document. */
export class PageLoad {
  readonly url: string;
  /** The browser has asked for the document; the next one that it shows is the ordered one. */
  isRequested = false;
  /** The document is there; the next load event is its own. */
  isShown = false;
  /** Resolves when the document is there, or will not come. */
  readonly shown: Promise<void>;
  /** Why the shell could not answer; the browser shows an empty document then. */
  failure: string | null = null;
  readonly done: Promise<void>;
  #resolve: () => void = () => {};
  #reject: (error: LoadError) => void = () => {};
  #resolveShown: () => void = () => {};

  constructor(url: string) {
    this.url = url;
    this.shown = new Promise((resolve) => {
      this.#resolveShown = resolve;
    });
    this.done = new Promise((resolve, reject) => {
      this.#resolve = resolve;
      this.#reject = reject;
    });
  }

  /** Whether the document that the browser asks for is the ordered one. */
  isFor(url: string): boolean {
    return this.url.split("#", 1)[0] === url.split("#", 1)[0];
  }

  show(): void {
    this.isShown = true;
    this.#resolveShown();
  }

  finish(): void {
    this.#resolveShown();
    if (this.failure === null) this.#resolve();
    else this.#reject(new LoadError(this.failure, false));
  }

  abort(): void {
    this.#resolveShown();
    this.#reject(new LoadError("The page stopped loading.", true));
  }
}
