/*
 * Turns the state of the updates into message boxes for the menu's command. It first waits for a
 * check, then reads the state that the check left, words it with getUpdatePrompt and, where that
 * names an action, hands the user's choice back to DesktopUpdates. The account is asked again
 * after each wait that leads on, because access to the editor can end meanwhile.
 */
import type { DesktopHost, HostWindow, MessageBox } from "@sievelab/desktop-host";
import type { DesktopUpdateState } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import type { AccountSession } from "../account/account-session.ts";
import { edition } from "../app/edition.ts";
import type { DesktopUpdates } from "./desktop-updates.ts";

/** What to say of an update, with the next step if there is one. */
function getUpdatePrompt(
  { status, version, percent, error }: DesktopUpdateState,
  currentVersion: string,
): { message: string; action?: string } {
  const { name } = edition.product;
  switch (status) {
    case "idle":
      return { message: t("{1} {2} is up to date.", name, currentVersion) };
    case "checking":
      return { message: t("Checking for updates…") };
    case "available":
      // An error left by a failed download takes the place of the question, and the button then
      // offers a retry of the same version.
      return {
        message: error ?? t("{1} {2} is available. Download it now?", name, version ?? ""),
        action: error ? t("Retry download") : t("Download now"),
      };
    case "downloading":
      // A missing percentage counts as 0, and 41.7 is shown as 42.
      return { message: t("Downloading update… {1}%", Math.round(percent ?? 0)) };
    case "downloaded":
      return {
        message: error ?? t("{1} {2} is ready to install.", name, version ?? ""),
        action: t("Restart and apply"),
      };
    case "installing":
      return { message: t("Installing update…") };
  }
}

/** Answers the menu's command: looks for an update, says how it stands and offers the next step. */
export async function checkForUpdates(
  host: DesktopHost,
  window: HostWindow | null,
  updates: DesktopUpdates,
  accounts: AccountSession,
): Promise<void> {
  const tell = (message: Pick<MessageBox, "type" | "message" | "detail">) =>
    host.dialogs.showMessage(window, {
      ...message,
      buttons: [t("OK")],
      defaultButton: 0,
      cancelButton: 0,
    });
  if (!host.updates) {
    await tell({
      type: "information",
      message: t("Updates are available in installed builds."),
      detail: t("This development build does not check for updates."),
    });
    return;
  }
  try {
    // During a download or an installation this returns without asking the client, so the command
    // then simply reports the progress.
    await updates.check();
  } catch {
    if (!accounts.canOpenEditor) return;
    await tell({
      type: "warning",
      message: t("Could not check for updates."),
      detail: t("Please try again in a moment."),
    });
    return;
  }
  if (!accounts.canOpenEditor) return;
  // Kept from before the question: the state can move on while the box is open, and apply ignores
  // a state whose status or version is outdated.
  const shown = updates.state;
  const { message, action } = getUpdatePrompt(shown, host.application.version);
  const type = shown.error ? "warning" : "information";
  // Without an action there is nothing to choose, as when idle or downloading, so a plain OK box
  // is enough.
  if (!action) {
    await tell({ type, message });
    return;
  }
  const answer = await host.dialogs.showMessage(window, {
    type,
    message,
    buttons: [t("Later"), action],
    defaultButton: 1,
    cancelButton: 0,
  });
  // 1 is the place of the action in the buttons; "Later" and closing the box both give 0.
  if (answer === 1 && accounts.canOpenEditor) await updates.apply(shown);
}
