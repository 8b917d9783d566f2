import { t } from "@sievelab/translations";
import type { FileLoaderKind, FileLoadProgress } from "../loading/file-loader.ts";

interface FileFormatLabels {
  formatName: string;
  /** What reading the file as what it is amounts to, and the same while it is done. */
  actionLabel: string;
  loadingLabel: string;
}

/** What the formats are called in the question how to open a file. */
export function getFileFormatLabels(
  kind: FileLoaderKind,
  progress: FileLoadProgress | null,
): FileFormatLabels {
  if (kind === "text") {
    return {
      formatName: t("text"),
      actionLabel: t("Open as Text"),
      loadingLabel: t("Opening as Text..."),
    };
  }
  return {
    formatName: kind.toUpperCase(),
    actionLabel: t("Extract Text"),
    loadingLabel: progress
      ? t("Extracting page {1} of {2}...", progress.current, progress.total)
      : t("Extracting Text..."),
  };
}
