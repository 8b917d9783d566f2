import { t } from "@sievelab/translations";
import { useEffect, useState } from "react";
import { createPageValue, type PageValue, usePageValue, useToast } from "../../../page/index.ts";
import { Button, ToastActions } from "../../../ui/index.ts";
import type { FileLoadProgress } from "../loading/file-loader.ts";

/** How long a file may take before there is anything to say about it, in milliseconds. */
const PATIENCE = 1000;

interface LoadingNoticeProps {
  progress: FileLoadProgress | null;
  onCancel: () => void;
}

/** Tells of a file that takes long, where no dialog does, and offers to stop. */
export function LoadingNotice({ progress, onCancel }: LoadingNoticeProps) {
  const { toast, dismissToast } = useToast();
  const [latest] = useState(() => createPageValue(progress));
  useEffect(() => latest.set(progress), [latest, progress]);

  useEffect(() => {
    let id: string | undefined;
    const timer = setTimeout(() => {
      const actions = (
        <ToastActions>
          <Button variant="text" text={t("Cancel")} onClick={onCancel} />
        </ToastActions>
      );
      id = toast(<ProgressText progress={latest} />, {
        actions,
        showCloseButton: false,
        allowSwipeDismiss: false,
        timeout: 0,
      });
    }, PATIENCE);
    return () => {
      clearTimeout(timer);
      if (id) dismissToast(id);
    };
  }, [latest, onCancel, toast, dismissToast]);
  return null;
}

function ProgressText({ progress }: { progress: PageValue<FileLoadProgress | null> }) {
  const pages = usePageValue(progress);
  return pages
    ? t("Extracting page {1} of {2}...", pages.current, pages.total)
    : t("Opening file...");
}
