import type { DesktopHost } from "@sievelab/desktop-host";
import { explainError } from "../files/file-errors.ts";
import { crashReports } from "./crash-reports.ts";

/** Tells the user, and the crash reporter if there is one, of an unexpected failure. */
export function reportError(host: DesktopHost, error: unknown, title = "SieveLab"): void {
  crashReports?.capture(error);
  host.dialogs.showError(title, explainError(error));
}
