import type { DesktopHost, HostWindow } from "@sievelab/desktop-host";
import { type DesktopUpdateState, IDLE_UPDATE } from "@sievelab/schemas";
import { t } from "@sievelab/translations";

/** This version of the application is not installed from packages and never updates itself. */
export class DesktopUpdates {
  readonly state: DesktopUpdateState = IDLE_UPDATE;

  /** Takes the next step of the update that a page showed; there is none to take. */
  async apply(_shown: unknown): Promise<void> {}

  /** Answers the menu's command. */
  async checkFromMenu(host: DesktopHost, window: HostWindow | null): Promise<void> {
    await host.dialogs.showMessage(window, {
      type: "information",
      message: t("Updates are available in installed builds."),
      detail: t("This development build does not check for updates."),
      buttons: [t("OK")],
      defaultButton: 0,
      cancelButton: 0,
    });
  }
}
