import type { HostView } from "@sievelab/desktop-host";
import type { TabPage } from "./tab-pages.ts";

/**
 * A hidden page that has loaded all but its workspace and waits for the tab that needs it, which
 * then shows in the time that drawing takes.
 */
export class SparePage {
  readonly view: HostView;
  readonly url: string;
  readonly loaded: Promise<void>;
  /** The tab that the page got; null when it ended without one. */
  readonly tab: Promise<TabPage | null>;
  assign: (tab: TabPage | null) => void = () => {};

  constructor(view: HostView, url: string) {
    this.view = view;
    this.url = url;
    this.tab = new Promise((resolve) => {
      this.assign = resolve;
    });
    this.loaded = view.page.load(url);
    // Whoever takes the page hears of a failure.
    this.loaded.catch(() => {});
  }

  end(): void {
    this.assign(null);
    this.view.page.close();
  }
}
