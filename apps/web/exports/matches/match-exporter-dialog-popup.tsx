/*
 * Holds the chosen format and parts and turns the current run's result into the writer that
 * ExportDialog previews, copies and saves. Changing either choice makes a new writer, and with it
 * a new preview. Without a writer the dialog shows a message instead and its actions are disabled.
 */
import { t } from "@sievelab/translations";
import { useMemo, useState } from "react";
import { useMatchRunState } from "../../page/index.ts";
import {
  selectSubpatternByNumber,
  useAppSelector,
  useEditorCapability,
} from "../../store/index.ts";
import { ExportDialog } from "../export-dialog.tsx";
import type { ExportFormat } from "../export-format.ts";
import { ExportOptions } from "./export-options.tsx";
import {
  type MatchExportPart,
  matchExportParts,
  serializeMatchExport,
} from "./match-export-text.ts";

/** Exports what the pattern found in the selected test string. */
export function MatchExporterDialogPopup() {
  const { result } = useMatchRunState();
  const groupNames = useAppSelector(selectSubpatternByNumber);
  const { status, message } = useEditorCapability("export-matches", "contextual");
  const [format, setFormat] = useState<ExportFormat>("JSON");
  const [parts, setParts] = useState<readonly MatchExportPart[]>(() =>
    matchExportParts.filter((part) => part !== "non-participating-groups"),
  );
  // A result alone is not enough: the capability must also allow the export.
  const isAvailable = status === "available";
  // ExportDialog rebuilds its preview when this function changes, so the memo spares that work on
  // unrelated renders. It must be a function, not one generator: preview, copy and download each
  // read the text from its start, and a generator can be read only once.
  const write = useMemo(
    () =>
      isAvailable && result
        ? () => serializeMatchExport(result, { format, parts, groupNames })
        : null,
    [isAvailable, result, format, parts, groupNames],
  );
  return (
    <ExportDialog
      title={t("Export Matches")}
      filename="regex-matches"
      format={format}
      onFormatChange={setFormat}
      controls={
        <ExportOptions format={format} parts={parts} onPartsChange={setParts} disabled={!write} />
      }
      write={write}
      emptyMessage={message || t("No matches to export.")}
      copyTooltip={t("Copy all matches")}
      downloadTooltip={t("Download all matches")}
    />
  );
}
