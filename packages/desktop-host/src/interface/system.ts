import type { EventSource } from "./events.ts";

/** Whether the system wants programs light or dark. */
export interface HostTheme extends EventSource<{ changed: undefined }> {
  /** Follows `source`: the system's choice, or the application's own. */
  readonly shouldUseDark: boolean;
  readonly source: ThemeSource;
  readonly prefersReducedTransparency: boolean;
  readonly prefersHighContrast: boolean;
  setSource(source: ThemeSource): void;
}

/** Whose choice the theme is. */
export type ThemeSource = "system" | "light" | "dark";

/** The system's clipboard. */
export interface HostClipboard {
  writeText(text: string): Promise<void>;
}

/** What other programs of the computer do for this one. */
export interface OperatingSystem {
  /** Opens an address in the program that the user chose for it. */
  openAddress(address: string): Promise<void>;
  /** Opens a file in its program; resolves with an error text, "" when it went well. */
  openFile(path: string): Promise<string>;
}
