import { getErrorMessage } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { useEffect } from "react";
import { licensesDialogHandle } from "../../connections/index.ts";
import {
  appEvents,
  getDesktopRuntime,
  showToast,
  tellOfDownloads,
  tellOfSaving,
} from "../../page/index.ts";
import { selectKeyboardShortcutsDisabled, useAppSelector } from "../../store/index.ts";
import { ToastViewport } from "../../ui/index.ts";
import { ServerDialog } from "./server-dialog.tsx";
import { confirmInShell, ShellConfirmDialog } from "./shell-confirm-dialog.tsx";
import { ShellTabStrip } from "./shell-tab-strip.tsx";
import { SignInProgressOverlay } from "./sign-in-progress-overlay.tsx";

/** Shows an error in the page that is in front, which need not be this one. */
function reportError(error: unknown): void {
  getDesktopRuntime().reportShellError(getErrorMessage(error));
}

function askToSignOut(): void {
  confirmInShell({
    title: t("Sign out?"),
    children: t("Your open tabs and drafts stay on this computer."),
    confirmText: t("Sign out"),
    onConfirmClick: () => getDesktopRuntime().signOut().catch(reportError),
  });
}

/** The page of the window itself: its header with the tabs, and the questions that concern them all. */
export function ShellPage() {
  const runtime = getDesktopRuntime();
  const language = useAppSelector(({ settings }) => settings.language);
  const shortcutsDisabled = useAppSelector(selectKeyboardShortcutsDisabled);

  useEffect(
    () => runtime.configureMenu(language, !shortcutsDisabled),
    [runtime, language, shortcutsDisabled],
  );

  useEffect(() => {
    const stops = [
      runtime.onShellError((message) => showToast(message, { type: "error" })),
      tellOfDownloads(),
      tellOfSaving(),
      runtime.onSignOutRequested(askToSignOut),
      runtime.onShowLicenses(() => licensesDialogHandle.open(null)),
      // The settings are stored at every change: this page has nothing left to save.
      runtime.onCheckpoint((requestId) => {
        runtime.checkpoint(null, requestId).catch(reportError);
      }),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [runtime]);

  useEffect(() => {
    runtime
      .startWorkspaces()
      .catch(reportError)
      .finally(() => appEvents.emit("initialView:ready"));
  }, [runtime]);

  return (
    <>
      <SignInProgressOverlay />
      <ShellTabStrip onError={reportError} />
      <ShellConfirmDialog />
      <ServerDialog />
      <ToastViewport />
    </>
  );
}
