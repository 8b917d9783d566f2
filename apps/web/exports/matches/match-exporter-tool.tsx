import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { Download } from "lucide-react";
import { createDialogTool, usePanelLayout } from "../../frame/index.ts";
import { shortcuts } from "../../shortcuts/index.ts";
import { useEditorCapability } from "../../store/index.ts";
import { IconButton } from "../../ui/index.ts";

/** Exports the matches of the selected test string. */
export const matchExporterTool = createDialogTool({
  capability: "export-matches",
  icon: Download,
  label: "Export Matches",
  keys: { shortcut: shortcuts.showExportMatches, description: "Open Export Matches" },
  newFeature: "export-matches",
  handle: Dialog.createHandle<object>(),
  loadPopup: async () =>
    (await import("./match-exporter-dialog-popup.tsx")).MatchExporterDialogPopup,
});

/** Opens the exporter from the list of matches. */
export function ExportMatchesButton() {
  const { status, message } = useEditorCapability("export-matches");
  const { closeDrawer } = usePanelLayout().right;
  if (status === "hidden") return null;
  return (
    <IconButton
      variant="ghost"
      icon={Download}
      tooltip={message || t("Export Matches")}
      shortcut={shortcuts.showExportMatches}
      aria-label={t("Export Matches")}
      aria-haspopup="dialog"
      disabled={status === "disabled"}
      onClick={() => {
        closeDrawer();
        matchExporterTool.open();
      }}
    />
  );
}
