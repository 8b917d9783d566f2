import type { DesktopHost, HostWindow } from "@sievelab/desktop-host";
import { t } from "@sievelab/translations";
import { explainError } from "../files/file-errors.ts";

/** Asks, after a page's process ended, whether to reload the application. */
export async function confirmRendererReload(
  host: DesktopHost,
  window: HostWindow,
): Promise<boolean> {
  const reload = 1;
  const answer = await host.dialogs.showMessage(window, {
    type: "warning",
    message: t("The application stopped unexpectedly."),
    detail: t(
      "Reload to restore your last local drafts. Changes after the last saved draft may be lost.",
    ),
    buttons: [t("Keep open"), t("Reload application")],
    defaultButton: reload,
    cancelButton: 0,
  });
  return answer === reload;
}

/** Asks whether a changed file may take the place of unsaved changes in its tab. */
export async function confirmFileReload(
  host: DesktopHost,
  window: HostWindow,
  name: string,
): Promise<boolean> {
  const answer = await host.dialogs.showMessage(window, {
    type: "warning",
    message: t("Another program changed {1}.", name),
    detail: t("Its tab has changes that are not saved. They are lost when you load the file."),
    buttons: [t("Keep my changes"), t("Load the file")],
    defaultButton: 0,
    cancelButton: 0,
  });
  return answer === 1;
}

/**
 * Asks somebody whose session has ended to sign in again or out. No stray key decides that; null when the
 * window went with the question.
 */
export async function chooseAfterSession(
  host: DesktopHost,
  window: HostWindow,
): Promise<"signOut" | "signIn" | null> {
  const answer = await host.dialogs.showMessage(window, {
    type: "information",
    message: t("Your session has ended. Sign in again to go on."),
    detail: t("Your open tabs and drafts stay on this computer."),
    buttons: [t("Sign out"), t("Sign in")],
    defaultButton: 1,
    cancelButton: -1,
  });
  return (["signOut", "signIn"] as const)[answer] ?? null;
}

export function explainUnopenedTab(): string {
  return t(
    "The last tab was still opening when the application ended. Nothing in it is lost: select the tab to try again.",
  );
}

/** Null when the settings of earlier starts could be read. */
export function explainPreservedSettings(path: string | null): string | null {
  return path && t("Your settings cannot be read. They are preserved at:\n{1}", path);
}

/** Ways to end pages, with what the user is told when their newest changes cannot be saved. */
const endings = {
  "close-tabs": {
    getWarning: () => t("If you close it anyway, whatever is not saved elsewhere is lost."),
    getButton: () => t("Close anyway"),
  },
  "close-window": {
    getWarning: () => t("If you close the window anyway, your last changes may be lost."),
    getButton: () => t("Close anyway"),
  },
  quit: {
    getWarning: () => t("If you quit anyway, your last changes may be lost."),
    getButton: () => t("Quit anyway"),
  },
};

export type Ending = keyof typeof endings;

/** Asks whether pages may end though something in them cannot be saved, for the reason `error`. */
export async function confirmLoss(
  host: DesktopHost,
  window: HostWindow,
  ending: Ending,
  error: unknown,
): Promise<boolean> {
  const { getWarning, getButton } = endings[ending];
  const answer = await host.dialogs.showMessage(window, {
    type: "warning",
    message: t("The newest changes cannot be saved."),
    detail: `${explainError(error)}\n\n${getWarning()}`,
    buttons: [t("Keep open"), getButton()],
    defaultButton: 0,
    cancelButton: 0,
  });
  return answer === 1;
}

/** Tells what could not be restored at the start; nothing when there are no warnings. */
export async function showRecoveryNotice(
  host: DesktopHost,
  window: HostWindow | null,
  warnings: readonly (string | null)[],
): Promise<void> {
  const detail = warnings.filter(Boolean).join("\n\n");
  if (!detail) return;
  await host.dialogs.showMessage(window, {
    type: "warning",
    message: t("SieveLab opened with a recovery notice"),
    detail,
    buttons: [t("Continue")],
    defaultButton: 0,
    cancelButton: 0,
  });
}
