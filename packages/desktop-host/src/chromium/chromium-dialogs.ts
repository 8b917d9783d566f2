import type { FileDialog, HostDialogs, HostWindow, MessageBox } from "../desktop-host.ts";
import { chooseFile } from "../system/file-dialogs.ts";
import { runProgram } from "../system/run-program.ts";
import type { FramePage } from "./frame-page.ts";

/** Messages that the framing page draws, and the system's own file dialogs. */
export class ChromiumDialogs implements HostDialogs {
  readonly #getFrame: (window: HostWindow | null) => Promise<FramePage> | null;
  #errorsRead: Promise<unknown> = Promise.resolve();

  /** `getFrame` answers the framing page of a window, or of any window for null. */
  constructor(getFrame: (window: HostWindow | null) => Promise<FramePage> | null) {
    this.#getFrame = getFrame;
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
    const read = this.#getFrame(null)
      ? this.showMessage(null, message)
      : showWithoutWindow(title, text);
    this.#errorsRead = Promise.all([this.#errorsRead, read]);
  }

  async showMessage(window: HostWindow | null, message: MessageBox): Promise<number> {
    try {
      const frame = await this.#getFrame(window);
      return Number((await frame?.call("showMessage", message)) ?? message.cancelButton);
    } catch {
      // The window closed with the question in it.
      return message.cancelButton;
    }
  }

  chooseFile(window: HostWindow, options: FileDialog): Promise<string | null> {
    return this.#choose("open", window, options);
  }

  chooseSavePath(window: HostWindow, options: FileDialog): Promise<string | null> {
    return this.#choose("save", window, options);
  }

  /** Resolves when the user has dismissed all errors. */
  async waitForErrors(): Promise<void> {
    await this.#errorsRead;
  }

  async #choose(
    kind: "open" | "save",
    window: HostWindow,
    options: FileDialog,
  ): Promise<string | null> {
    // The system's dialog does not know the window, which must wait for it nevertheless.
    window.setEnabled(false);
    try {
      return await chooseFile(kind, options);
    } finally {
      window.setEnabled(true);
    }
  }
}

async function showWithoutWindow(title: string, text: string): Promise<void> {
  console.error(`${title}: ${text}`);
  if (!process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) return;
  await runProgram("zenity", ["--error", "--no-markup", `--title=${title}`, `--text=${text}`]);
}
