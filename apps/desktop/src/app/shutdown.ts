import type { WindowClosing } from "../window/window-closing.ts";

/** Holds quitting back until the drafts are on disk. */
export class DesktopShutdown {
  readonly #window: WindowClosing;
  readonly #quitHost: () => void;
  #isExiting = false;

  constructor(window: WindowClosing, quitHost: () => void) {
    this.#window = window;
    this.#quitHost = quitHost;
  }

  /** The drafts are saved and the process ends. */
  get quitting(): boolean {
    return this.#isExiting;
  }

  /**
   * Saves the drafts and then exits; false when another quit came first, or when quitting is no
   * longer wanted by then.
   */
  async quit(exit = this.#quitHost, shouldQuit = () => true): Promise<boolean> {
    if (!(await this.#window.prepare("quit")) || this.#isExiting) return false;
    if (!shouldQuit()) {
      this.#window.cancel();
      return false;
    }
    this.#isExiting = true;
    try {
      exit();
    } catch (error) {
      this.cancelQuit();
      throw error;
    }
    return true;
  }

  /** Saves what can be saved and exits, since nobody may be there to decide about the rest. */
  async quitUnattended(): Promise<void> {
    await this.#window.prepare("quit");
    this.#isExiting = true;
    this.#quitHost();
  }

  /** Brings the window back when an exit that had begun did not happen. */
  cancelQuit(): void {
    if (!this.#isExiting) return;
    this.#isExiting = false;
    this.#window.cancel();
  }
}
