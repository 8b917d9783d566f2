import { t } from "@sievelab/translations";
import { type ReactNode, useMemo } from "react";
import {
  CopyButton,
  EmptyState,
  FullscreenDialogLayout,
  GeneratedText,
  Select,
} from "../ui/index.ts";
import { DownloadButton } from "./download-button.tsx";
import { type ExportFormat, exportFormatFiles, getExportFormatOptions } from "./export-format.ts";
import { collectExport, previewExport } from "./export-text.ts";

interface ExportDialogProps {
  title: string;
  /** Without its extension, which the format brings. */
  filename: string;
  format: ExportFormat;
  onFormatChange: (format: ExportFormat) => void;
  /** What else can be chosen, after the format. */
  controls?: ReactNode;
  /**
   * Writes the text from its start, in pieces; null when there is nothing to export. Another function
   * means another text.
   */
  write: (() => Iterable<string>) | null;
  emptyMessage: string;
  copyTooltip: string;
  downloadTooltip: string;
}

/** Shows how an export begins, and lets the user copy or save all of it. */
export function ExportDialog({
  title,
  filename,
  format,
  onFormatChange,
  controls,
  write,
  emptyMessage,
  copyTooltip,
  downloadTooltip,
}: ExportDialogProps) {
  const preview = useMemo(() => write && previewExport(write()), [write]);
  const { extension, mimeType } = exportFormatFiles[format];
  return (
    <FullscreenDialogLayout
      title={title}
      toolbarControls={
        <>
          <Select
            variant="ghost"
            aria-label={t("Export format")}
            options={getExportFormatOptions()}
            value={format}
            onValueChange={onFormatChange}
          />
          {controls}
        </>
      }
      toolbarActions={
        <>
          <CopyButton
            tooltip={copyTooltip}
            disabled={!write}
            getCopyText={() => write && collectExport(write())}
          />
          <DownloadButton
            filename={`${filename}.${extension}`}
            mimeType={mimeType}
            tooltip={downloadTooltip}
            disabled={!write}
            getContent={() => write && collectExport(write())}
          />
        </>
      }
      footerLeading={
        preview?.isTruncated && t("Preview shortened. Copy or download to export all results.")
      }
    >
      {preview ? (
        <GeneratedText>{preview.data}</GeneratedText>
      ) : (
        <EmptyState>{emptyMessage}</EmptyState>
      )}
    </FullscreenDialogLayout>
  );
}
