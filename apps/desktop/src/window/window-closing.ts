import type { DesktopHost } from "@sievelab/desktop-host";
import type { DraftCheckpoints } from "../session/draft-checkpoints.ts";
import type { SessionStore } from "../session/session-store.ts";
import { confirmLoss, type Ending } from "./dialogs.ts";
import type { WorkspaceViews } from "./workspace-views.ts";

export interface WindowClosingOptions {
  host: DesktopHost;
  /** Null while no window exists. */
  getViews: () => WorkspaceViews | null;
  checkpoints: DraftCheckpoints;
  drafts: SessionStore;
  /** Resolves when no workspace file is being written. */
  waitForFileWrites: () => Promise<void>;
  /** The window stays after all. */
  onCancel: () => void;
}

/** Holds back whatever ends pages until the drafts of all of them are on disk. */
export class WindowClosing {
  readonly #options: WindowClosingOptions;
  /** "hidden" is a window that only waits for its drafts before it goes. */
  #state: "open" | "closing" | "hidden" = "open";
  #pendingSave: Promise<void> | null = null;
  #pendingPreparation: Promise<boolean> | null = null;

  constructor(options: WindowClosingOptions) {
    this.#options = options;
  }

  get isClosing(): boolean {
    return this.#state !== "open";
  }

  /**
   * Hides the window and saves all drafts. After that it may go, or `cancel` shows it again. What
   * cannot be saved is the user's to give up; the answer is false when he keeps the window.
   */
  prepare(ending: Ending): Promise<boolean> {
    this.#pendingPreparation ??= this.#prepare(ending).finally(() => {
      this.#pendingPreparation = null;
    });
    return this.#pendingPreparation;
  }

  cancel(): void {
    const wasHidden = this.#state === "hidden";
    this.#state = "open";
    if (wasHidden) this.#options.getViews()?.window.show();
    this.#options.onCancel();
  }

  /** The window has closed; the next one starts anew. */
  finish(): void {
    this.#state = "open";
  }

  /** Closing, quitting and reloading at the same time share one round. */
  saveDrafts(): Promise<void> {
    this.#pendingSave ??= this.#saveDrafts().finally(() => {
      this.#pendingSave = null;
    });
    return this.#pendingSave;
  }

  async #prepare(ending: Ending): Promise<boolean> {
    const { host, getViews, drafts } = this.#options;
    if (this.#state === "open") this.#state = "closing";
    // Without a window it was not the user who ended it.
    if (getViews()) drafts.opening.leave();
    getViews()?.tabs.dropSpare();
    try {
      await this.saveDrafts();
      await host.unwritten.repeat();
      if (host.unwritten.error !== null) throw host.unwritten.error;
      return true;
    } catch (error) {
      const window = getViews()?.window;
      if (!window) return true;
      window.show();
      const isGivenUp = await confirmLoss(host, window, ending, error);
      if (!isGivenUp) this.cancel();
      return isGivenUp;
    }
  }

  async #saveDrafts(): Promise<void> {
    const { getViews, checkpoints, drafts, waitForFileWrites } = this.#options;
    await waitForFileWrites();
    const window = getViews()?.window;
    if (this.#state === "closing" && window?.isVisible) {
      this.#state = "hidden";
      window.hide();
    }
    await checkpoints.requestAll();
    await drafts.save();
  }
}
