export { DownloadButton } from "./download-button.tsx";
export { ExportDialog } from "./export-dialog.tsx";
export { type ExportFormat, joinExportRows, toCsvRow, toJsonRow } from "./export-format.ts";
export { ExportMatchesButton, matchExporterTool } from "./matches/match-exporter-tool.tsx";
