/*
 * On a click, asks the caller for content, waits for it and hands it to the browser as a file. The
 * work runs as a transition, so the button shows its loading state until the content has arrived
 * or failed. Errors are caught inside and end in a toast, so none reaches the transition.
 */
import { t } from "@sievelab/translations";
import { Download } from "lucide-react";
import { useTransition } from "react";
import { useToast } from "../page/index.ts";
import { type CopyText, downloadBlob, IconButton, NoResultError } from "../ui/index.ts";

interface DownloadButtonProps {
  filename: string;
  /** Called for each download; null when there is nothing to save. */
  getContent: () => CopyText;
  mimeType?: string;
  tooltip: string;
  disabled?: boolean;
}

/** Saves what was made on the page as a file. */
export function DownloadButton({
  filename,
  getContent,
  mimeType = "text/plain;charset=utf-8",
  tooltip,
  disabled,
}: DownloadButtonProps) {
  const { toast } = useToast();

  const [isPreparing, startPreparing] = useTransition();

  async function download() {
    try {
      const content = await getContent();
      // Null alone skips the save; empty content still gives an empty file. Wrapping content that
      // is itself a Blob gives it the type that the Blob from collectExport lacks.
      if (content !== null) downloadBlob(new Blob([content], { type: mimeType }), filename);
    } catch (error) {
      // Only the text of a NoResultError is shown as it stands.
      const message =
        error instanceof NoResultError
          ? error.message
          : t("Unable to download the file. Please try again.");
      toast(message, { type: "error" });
    }
  }

  return (
    <IconButton
      variant="ghost"
      icon={Download}
      tooltip={tooltip}
      disabled={disabled}
      loading={isPreparing}
      onClick={() => startPreparing(download)}
    />
  );
}
