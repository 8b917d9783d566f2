import type { HostWindow } from "./windows.ts";

/** The questions and notices that belong to no page. */
export interface HostDialogs {
  /** Tells of an error; works also without a window. */
  showError(title: string, text: string): void;
  /** Resolves with the index of the pressed button; with `cancelButton` when the question ends unanswered. */
  showMessage(window: HostWindow | null, message: MessageBox): Promise<number>;
  /** Resolves with the chosen path, or null when the user cancelled. */
  chooseFile(window: HostWindow, options: FileDialog): Promise<string | null>;
  chooseSavePath(window: HostWindow, options: FileDialog): Promise<string | null>;
  /** Cancels every dialog in the user's place, and from now on each one that comes. */
  dismissAll(): void;
}

/** A question with its buttons. */
export interface MessageBox {
  type: "information" | "warning" | "error";
  message: string;
  detail?: string;
  buttons: readonly string[];
  /** The index of the button that Enter presses. */
  defaultButton: number;
  /** The index that stands for Escape. With −1, which is none, only a button answers. */
  cancelButton: number;
}

/** What a file dialog offers. */
export interface FileDialog {
  /** Extensions stand without their dot. */
  filters?: readonly { name: string; extensions: readonly string[] }[];
  suggestedPath?: string;
}
