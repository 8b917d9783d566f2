import type { DesktopHost } from "@sievelab/desktop-host";

/** The text to show for anything that was thrown. */
export function getErrorMessage(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}

/** Tells the user, and the crash reporter if there is one, of an unexpected failure. */
export function reportError(host: DesktopHost, error: unknown, title = "SieveLab"): void {
  host.crashReports?.capture(error);
  host.dialogs.showError(title, getErrorMessage(error));
}
