import { Dialog } from "@base-ui/react/dialog";
import { Download } from "lucide-react";
import { createDialogTool, ToolButton } from "../../frame/index.ts";
import { shortcuts } from "../../shortcuts/index.ts";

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
  return <ToolButton tool={matchExporterTool} />;
}
