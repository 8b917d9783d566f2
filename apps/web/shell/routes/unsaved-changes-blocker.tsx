/*
 * Ties the workspace in the store to the router's location and guards the way out of it. Arriving
 * at an address that is no editor's closes the workspace. Before that, the blocker compares the
 * editor identities of both locations, and the dialog is open for as long as a navigation is held
 * back: confirming lets it proceed, closing resets it.
 */
import { resolveEditorLocation } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { useEffect, useRef } from "react";
import { useBlocker, useLocation } from "react-router";
import {
  getFlushedState,
  selectWorkspaceDirty,
  useAppStore,
  workspaceClosed,
} from "../../store/index.ts";
import { AlertDialogRoot, PortalConfirmDialogPopup, useUiEnvironment } from "../../ui/index.ts";

/** Asks before the page leaves a workspace with unsaved changes for another one. */
export function UnsavedChangesBlocker() {
  const store = useAppStore();
  const { platform } = useUiEnvironment();
  const location = useLocation();

  useEffect(() => {
    if (!resolveEditorLocation(location)) store.dispatch(workspaceClosed());
  }, [location, store]);

  const blocker = useBlocker(({ currentLocation, nextLocation, historyAction }) => {
    // What replaces the present step of the history is the application's own correction.
    if (historyAction === "REPLACE") return false;
    const current = resolveEditorLocation(currentLocation);
    // A next page that is no editor has no identity, so going there counts as leaving as well.
    if (!current || current.identity === resolveEditorLocation(nextLocation)?.identity)
      return false;
    const state = getFlushedState(store);
    return state.settings.showWarningUnsavedProgress && selectWorkspaceDirty(state);
  });

  // The second press of a double click finds the dialog still there.
  const answered = useRef<typeof blocker>(null);
  function proceed() {
    // The ref holds the blocker object that was answered, not just a flag, so a later navigation,
    // which brings a new object, can be confirmed again.
    if (answered.current === blocker) return;
    answered.current = blocker;
    blocker.proceed?.();
  }

  return (
    <AlertDialogRoot
      open={blocker.state === "blocked"}
      onOpenChange={(isOpen) => {
        // A blocker has reset only while it is blocked; a close that is reported after proceeding
        // does nothing.
        if (!isOpen) blocker.reset?.();
      }}
    >
      <PortalConfirmDialogPopup
        title={t("Unsaved Changes")}
        confirmText={t("Discard Changes")}
        closeText={t("Keep Editing")}
        isDanger
        onConfirmClick={proceed}
      >
        <p>
          {t("You have unsaved changes. If you continue, those changes may be lost permanently.")}
        </p>
        <p>
          {t(
            "Hold {1} while you click a link to open it in a new tab instead.",
            platform === "OSX" ? "⌘" : t("Ctrl"),
          )}
        </p>
      </PortalConfirmDialogPopup>
    </AlertDialogRoot>
  );
}
