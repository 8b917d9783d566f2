import type { HostView } from "@sievelab/desktop-host";
import { createDeferred } from "../app/deferred.ts";
import type { TabPage } from "./tab-pages.ts";

/**
 * A hidden page that has loaded all but its workspace and waits for the tab that needs it, which
 * then shows in the time that drawing takes.
 */
export class SparePage {
  readonly view: HostView;
  readonly url: string;
  readonly loaded: Promise<void>;
  readonly #assigned = createDeferred<TabPage>();

  constructor(view: HostView, url: string) {
    this.view = view;
    this.url = url;
    this.loaded = view.page.load(url);
    // Whoever takes the page hears of a failure.
    this.loaded.catch(() => {});
  }

  /** The tab that the page got. One that ends without a tab waits for ever: told, it would complain. */
  get tab(): Promise<TabPage> {
    return this.#assigned.promise;
  }

  assign(tab: TabPage): void {
    this.#assigned.resolve(tab);
  }

  end(): void {
    this.view.page.close();
  }
}
