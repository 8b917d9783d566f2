import type { DesktopHost, HostWindow } from "@sievelab/desktop-host";
import { t } from "@sievelab/translations";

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

export function explainUnopenedTab(): string {
  return t(
    "The last tab was still opening when the application ended. Nothing in it is lost: select the tab to try again.",
  );
}

/** Tells what could not be restored at the start; nothing when there are no warnings. */
export async function showRecoveryNotice(
  host: DesktopHost,
  window: HostWindow,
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
