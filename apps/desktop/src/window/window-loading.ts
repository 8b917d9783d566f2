import { type DesktopHost, type HostPage, LoadError } from "@sievelab/desktop-host";
import { EDITOR_ORIGIN } from "@sievelab/shared";
import { reportError } from "../crash-reports/report-error.ts";
import type { DraftCheckpoints } from "../session/draft-checkpoints.ts";
import type { SessionStore } from "../session/session-store.ts";
import { confirmRendererReload } from "./dialogs.ts";
import type { WindowClosing } from "./window-closing.ts";
import type { WorkspaceViews } from "./workspace-views.ts";

export interface WindowLoadingOptions {
  host: DesktopHost;
  /** Null while no window exists. */
  getViews: () => WorkspaceViews | null;
  drafts: SessionStore;
  checkpoints: DraftCheckpoints;
  closing: WindowClosing;
  /** The account is being changed. */
  isResetting: () => boolean;
  /** Something is about to open in a tab of its own. */
  hasLaunches: () => boolean;
}

/** Loads the shell page, which then opens the tabs: first, on request, and after a crash. */
export class WindowLoading {
  readonly #options: WindowLoadingOptions;
  #isReloading = false;
  /** The question after a crash is on the screen, or its reload runs. */
  #isRecovering = false;

  constructor(options: WindowLoadingOptions) {
    this.#options = options;
  }

  async load({ shell: { page }, selection }: WorkspaceViews): Promise<void> {
    const { drafts, hasLaunches } = this.#options;
    const loading = page.load(`${EDITOR_ORIGIN}/`);
    // The first tab loads at the same time; the shell page will ask for it.
    if (drafts.state.tabs.length || !hasLaunches()) void selection.start();
    try {
      await loading;
    } catch (error) {
      const isReplaced = error instanceof LoadError && error.aborted;
      if (!page.isDestroyed && !isReplaced) reportError(this.#options.host, error);
    }
  }

  /** Saves all drafts, then loads the shell page anew. */
  async reload(): Promise<void> {
    const { getViews, closing, isResetting } = this.#options;
    const views = getViews();
    if (!views || this.#isReloading || isResetting()) return;
    this.#isReloading = true;
    views.window.setEnabled(false);
    try {
      await closing.saveDrafts();
      if (getViews() !== views || isResetting()) return;
      this.#clear(views);
      await this.load(views);
    } finally {
      this.#isReloading = false;
      if (!views.window.isDestroyed) views.window.setEnabled(true);
    }
  }

  /** Empties the window before the account changes. */
  async unload(): Promise<void> {
    const views = this.#options.getViews();
    if (!views) return;
    const { page } = views.shell;
    this.#clear(views);
    try {
      await page.load("about:blank");
    } catch (error) {
      if (!page.isDestroyed && !page.isCrashed) throw error;
    }
  }

  /** Asks after a crash, once, however many pages crashed, whether to reload. */
  async recover(crashed: HostPage): Promise<void> {
    const { host, getViews, closing, isResetting } = this.#options;
    const views = getViews();
    if (!views) return;
    const sender = views.identify(crashed);
    // Nobody misses it.
    if (sender?.role === "spare") return views.tabs.dropSpare();
    if (sender?.role === "workspace") {
      views.tabs.discard(sender.tab);
      views.publish();
    }
    if (this.#isRecovering || views.window.isDestroyed || closing.isClosing || isResetting())
      return;
    this.#isRecovering = true;
    try {
      if (await confirmRendererReload(host, views.window)) await this.reload();
    } finally {
      this.#isRecovering = false;
    }
  }

  #clear(views: WorkspaceViews): void {
    this.#options.checkpoints.setReady(views.shell.page, false);
    views.clear();
  }
}
