import type { DesktopHost } from "@sievelab/desktop-host";
import { getErrorMessage } from "@sievelab/shared";
import { crashReports } from "./crash-reports.ts";

/** Tells the user, and the crash reporter if there is one, of an unexpected failure. */
export function reportError(host: DesktopHost, error: unknown, title = "SieveLab"): void {
  crashReports?.capture(error);
  host.dialogs.showError(title, getErrorMessage(error));
}
