/*
 * Mounts the settings dialog and binds a global shortcut that opens it. The shortcut and other
 * callers share one handle, and the payload they pass reaches the popup as its `setting`, or null
 * when no setting is named.
 */
import { t } from "@sievelab/translations";
import { settingsDialogHandle } from "../../connections/index.ts";
import { trackEvent } from "../../page/index.ts";
import { shortcuts, useShortcuts } from "../../shortcuts/index.ts";
import { LazyPayloadDialog } from "../../ui/index.ts";

const loadPopup = async () => (await import("./settings-dialog-popup.tsx")).SettingsDialogPopup;

/** Holds the settings of the page, which anything opens by `settingsDialogHandle`. */
export function SettingsDialog() {
  useShortcuts(
    () => [
      {
        shortcut: shortcuts.showSettings,
        description: t("Settings"),
        handler: () => settingsDialogHandle.openWithPayload(null),
      },
    ],
    [],
    { mode: "global" },
  );
  return (
    <LazyPayloadDialog
      handle={settingsDialogHandle}
      loadPopup={loadPopup}
      getPopupProps={(payload) => ({ setting: payload ?? null })}
      onOpenChangeComplete={(isOpen) => {
        // The callback reports finished closings too, so the check counts openings only.
        if (isOpen) trackEvent("settings.opened");
      }}
    />
  );
}
