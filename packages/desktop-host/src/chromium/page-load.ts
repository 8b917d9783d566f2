import { LoadError } from "../desktop-host.ts";

/** One load that the shell ordered, from the order to the loaded document. */
export class PageLoad {
  readonly url: string;
  /** The browser's name for the load, once the document was asked for. */
  loaderId: string | null = null;
  readonly done: Promise<void>;
  #resolve: () => void = () => {};
  #reject: (error: LoadError) => void = () => {};

  constructor(url: string) {
    this.url = url;
    this.done = new Promise((resolve, reject) => {
      this.#resolve = resolve;
      this.#reject = reject;
    });
  }

  /** Whether the document that the browser asks for is the ordered one. */
  isFor(url: string): boolean {
    return this.loaderId === null && this.url.split("#", 1)[0] === url.split("#", 1)[0];
  }

  finish(): void {
    this.#resolve();
  }

  fail(message: string): void {
    this.#reject(new LoadError(message, false));
  }

  abort(): void {
    this.#reject(new LoadError("The page stopped loading.", true));
  }
}
