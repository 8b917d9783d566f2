import type { FileDialog, HostDialogs, HostWindow, MessageBox } from "../desktop-host.ts";
import { hasDisplay } from "../system/display.ts";
import { chooseFile, chooseFiles } from "../system/file-dialogs.ts";
import { MESSAGE_SCRIPT } from "../system/message-script.ts";
import { runProgram } from "../system/run-program.ts";
import type { FramePage } from "./frame-page.ts";

export interface DialogWindows {
  /** Whether the user has had any of the present windows before him. */
  readonly wasAnyShown: boolean;
  /** The framing page of a window, or of any window for null. */
  getFrame(window: HostWindow | null): Promise<FramePage> | null;
}

/** Messages that the framing page draws, and the system's own file dialogs. */
export class ChromiumDialogs implements HostDialogs {
  readonly #title: string;
  readonly #windows: DialogWindows;
  /** Settles when the errors that no window could show have been read. */
  #readOutside: Promise<unknown> = Promise.resolve();
  #readInWindow: Promise<unknown> = Promise.resolve();
  readonly #dismissal = new AbortController();

  constructor(title: string, windows: DialogWindows) {
    this.#title = title;
    this.#windows = windows;
  }

  showError(title: string, text: string): void {
    const message: MessageBox = {
      type: "error",
      message: title,
      detail: text,
      buttons: ["OK"],
      defaultButton: 0,
      cancelButton: 0,
    };
    const isInWindow = this.#windows.getFrame(null) !== null;
    if (!isInWindow || !hasDisplay()) console.error(`${title}: ${text}`);
    if (isInWindow) {
      this.#readInWindow = Promise.all([this.#readInWindow, this.showMessage(null, message)]);
    } else {
      const read = showWithoutWindow(title, text, this.#dismissal.signal);
      this.#readOutside = Promise.all([this.#readOutside, read]);
    }
  }

  async showMessage(window: HostWindow | null, message: MessageBox): Promise<number> {
    const { signal } = this.#dismissal;
    const dismissed = new Promise<null>((resolve) => {
      if (signal.aborted) resolve(null);
      else signal.addEventListener("abort", () => resolve(null), { once: true });
    });
    const ask = async () => (await this.#windows.getFrame(window))?.call("showMessage", message);
    // It fails when the window closes with the question in it.
    const answer = await Promise.race([dismissed, ask().catch(() => null)]);
    return Number(answer ?? message.cancelButton);
  }

  chooseFile(window: HostWindow, options: FileDialog): Promise<string | null> {
    return this.#choose(window, (signal) => chooseFile("open", this.#title, options, signal));
  }

  chooseSavePath(window: HostWindow, options: FileDialog): Promise<string | null> {
    return this.#choose(window, (signal) => chooseFile("save", this.#title, options, signal));
  }

  /** For a field of a page, which cannot tell of a failure itself. */
  async chooseFiles(window: HostWindow, isMultiple: boolean): Promise<string[]> {
    try {
      return await this.#choose(window, (signal) => chooseFiles(this.#title, isMultiple, signal));
    } catch (error) {
      this.showError(this.#title, error instanceof Error ? error.message : String(error));
      return [];
    }
  }

  dismissAll(): void {
    this.#dismissal.abort();
  }

  /** Resolves when the user has dismissed the errors of a start that failed. */
  async waitForErrorsInWindow(): Promise<void> {
    // In a window that he can close himself, an error may go unread.
    if (hasDisplay() && !this.#windows.wasAnyShown) await this.#readInWindow;
  }

  /** Resolves when the user has dismissed the errors that came without a window, as at a sudden end. */
  async waitForErrorsOutside(): Promise<void> {
    await this.#readOutside;
  }

  async #choose<Choice>(
    window: HostWindow,
    ask: (signal: AbortSignal) => Promise<Choice>,
  ): Promise<Choice> {
    // The system's dialog does not know the window, which must wait for it nevertheless.
    window.setEnabled(false);
    // Who closes the window needs no file any more: it would wait for the dialog, or leave it behind.
    const closing = new AbortController();
    const stopWatching = window.on("closeRequested", () => closing.abort());
    const signal = AbortSignal.any([this.#dismissal.signal, closing.signal]);
    try {
      const frame = await this.#windows.getFrame(window);
      while (true) {
        const covering = new AbortController();
        const stop = frame?.on("raised", () => covering.abort());
        const choice = await ask(AbortSignal.any([signal, covering.signal]));
        stop?.();
        // Nobody finds a dialog behind the window that waits for it: it opens anew, in front.
        if (signal.aborted || !covering.signal.aborted) return choice;
      }
    } finally {
      stopWatching();
      window.setEnabled(true);
    }
  }
}

async function showWithoutWindow(title: string, text: string, signal: AbortSignal): Promise<void> {
  if (!hasDisplay()) return;
  await runProgram("sh", ["-c", MESSAGE_SCRIPT, "sh", title, text], { signal });
}
