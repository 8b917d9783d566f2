/*
 * Asks whether a file is read by its format or shown as binary, and stays open while that is done.
 * `chooseMode` answers the waiting batch and sets `isLoading` but leaves `pendingFile` in place,
 * so the same dialog turns from question to progress. It goes away when the loading state is
 * reset, at the end of the file or on cancelling.
 */
import { t } from "@sievelab/translations";
import { useRef, useState } from "react";
import { SettingsDialogTrigger } from "../../../connections/index.ts";
import {
  Button,
  Checkbox,
  DialogBody,
  DialogFooter,
  DialogRoot,
  PortalDialogPopup,
  TranslatedText,
} from "../../../ui/index.ts";
import type { FileLoaderKind, FileLoadProgress } from "../loading/file-loader.ts";
import styles from "./file-dialog.module.css";
import type { FileLoadingState } from "./use-file-loading.ts";

interface OpenFileDialogProps extends NonNullable<FileLoadingState["pendingFile"]> {
  /**
   * False while the question waits, true once a button has answered it; the controls are then
   * disabled, so that no second answer is given.
   */
  isLoading: boolean;
  /**
   * Null until a page is reported, and throughout for files without pages.
   */
  progress: FileLoadProgress | null;
  onCancel: () => void;
}

/** Asks how a file shall be opened, then shows how far that is. */
export function OpenFileDialog({
  fileName,
  preferredFormat,
  chooseMode,
  isLoading,
  progress,
  onCancel,
}: OpenFileDialogProps) {
  // Goes along with either button, so “Open as Binary” can become the lasting setting just as
  // well.
  const [isRemembered, setIsRemembered] = useState(false);
  const openButton = useRef<HTMLButtonElement>(null);
  const { formatName, actionLabel, loadingLabel } = getFileFormatLabels(preferredFormat, progress);
  return (
    <DialogRoot
      open
      isBusy={isLoading}
      onOpenChange={(isOpen) => {
        // Closing ends the whole batch, not just this file, both during the question and during
        // loading.
        if (!isOpen) onCancel();
      }}
    >
      <PortalDialogPopup
        size="medium"
        title={t("Open {1} file", formatName)}
        initialFocus={openButton}
      >
        <DialogBody className={styles.body}>
          <TranslatedText
            tag="p"
            text="How should “{1}” be opened?"
            ph1={<strong title={fileName}>{fileName}</strong>}
          />
          <Checkbox checked={isRemembered} disabled={isLoading} onCheckedChange={setIsRemembered}>
            {t("Use this choice for all file types")}
          </Checkbox>
        </DialogBody>
        <DialogFooter leading={<SettingsHint disabled={isLoading} />}>
          <Button
            text={t("Open as Binary")}
            disabled={isLoading}
            onClick={() => chooseMode("binary", isRemembered)}
          />
          <Button
            ref={openButton}
            color="primary"
            text={isLoading ? loadingLabel : actionLabel}
            loading={isLoading}
            onClick={() => chooseMode("automatic", isRemembered)}
          />
        </DialogFooter>
      </PortalDialogPopup>
    </DialogRoot>
  );
}

/**
 * Names the setting that a remembered choice is written to, so the user learns where to take it
 * back.
 */
function SettingsHint({ disabled }: { disabled: boolean }) {
  return (
    <TranslatedText
      text="You can edit this in {1} at any time."
      ph1={
        <SettingsDialogTrigger
          payload="fileLoadingMode"
          disabled={disabled}
          render={<Button variant="text" text={t("Settings")} />}
        />
      }
    />
  );
}

interface FileFormatLabels {
  formatName: string;
  /** What reading the file as what it is amounts to, and the same while it is done. */
  actionLabel: string;
  loadingLabel: string;
}

/** What the formats are called in the question how to open a file. */
function getFileFormatLabels(
  kind: FileLoaderKind,
  progress: FileLoadProgress | null,
): FileFormatLabels {
  // Text has no pages to count, so `progress` plays no part in its labels.
  if (kind === "text") {
    return {
      formatName: t("text"),
      actionLabel: t("Open as Text"),
      loadingLabel: t("Opening as Text..."),
    };
  }
  // With `current` 3 and `total` 12 the button reads “Extracting page 3 of 12...”; before the
  // first report it has the general wording.
  return {
    formatName: kind.toUpperCase(),
    actionLabel: t("Extract Text"),
    loadingLabel: progress
      ? t("Extracting page {1} of {2}...", progress.current, progress.total)
      : t("Extracting Text..."),
  };
}
