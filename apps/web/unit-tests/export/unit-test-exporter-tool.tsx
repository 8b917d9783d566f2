import { Dialog } from "@base-ui/react/dialog";
import { Download } from "lucide-react";
import { createDialogTool, ToolButton } from "../../frame/index.ts";

/** Exports the results of the unit tests. */
export const unitTestExporterTool = createDialogTool({
  capability: "unit-test-result-export",
  icon: Download,
  label: "Export Test Results",
  newFeature: "pro-unit-test-result-export",
  handle: Dialog.createHandle<object>(),
  loadPopup: async () =>
    (await import("./unit-test-exporter-dialog-popup.tsx")).UnitTestExporterDialogPopup,
});

/** Opens the exporter from the summary of the tests. */
export function ExportResultsButton() {
  return <ToolButton tool={unitTestExporterTool} label="Export Results" />;
}
