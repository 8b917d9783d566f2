import { t } from "@sievelab/translations";
import { CopyPlus, TextCursorInput } from "lucide-react";
import { type DragEvent, useState } from "react";
import { EmptyState, type IconComponent } from "../../../ui/index.ts";
import styles from "./file-drop-overlay.module.css";
import { areWorkspaces, isInside } from "./use-file-drop-zone.ts";

/** Files go to the end of the text, or each becomes a test string. */
export type FileInsertionMode = "append" | "add";

interface FileDropOverlayProps {
  onCancel: () => void;
  onDrop: (event: DragEvent, mode: FileInsertionMode) => void;
  /** Offers test strings of their own too. */
  showSeparateFiles: boolean;
}

/** Lies over an editor while files are dragged across it and says what can be done with them. */
export function FileDropOverlay({ onCancel, onDrop, showSeparateFiles }: FileDropOverlayProps) {
  const [activeMode, setActiveMode] = useState<FileInsertionMode | null>(null);

  function acceptDrag(event: DragEvent, mode: FileInsertionMode | null) {
    event.preventDefault();
    event.stopPropagation();
    event.dataTransfer.dropEffect = "copy";
    setActiveMode(mode);
  }

  const bindMode = (mode: FileInsertionMode) => ({
    active: activeMode === mode,
    onDragOver: (event: DragEvent) => acceptDrag(event, mode),
    onDrop: (event: DragEvent) => onDrop(event, mode),
  });

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a place to drop files has no role; the picker is there for the keyboard
    <div
      className={styles.overlay}
      data-single={!showSeparateFiles || undefined}
      onDragEnter={(event) => acceptDrag(event, null)}
      onDragOver={(event) => acceptDrag(event, null)}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        if (!isInside(currentTarget, relatedTarget)) onCancel();
      }}
      onDrop={(event) => {
        if (!areWorkspaces(event.dataTransfer)) event.preventDefault();
        onCancel();
      }}
    >
      <FileDropTarget
        icon={TextCursorInput}
        title={t("Append to input")}
        description={t("Add the file contents after the existing text.")}
        {...bindMode("append")}
      />
      {showSeparateFiles && (
        <FileDropTarget
          icon={CopyPlus}
          title={t("Add test strings")}
          description={t("Open each file in a separate named test string.")}
          {...bindMode("add")}
        />
      )}
    </div>
  );
}

interface FileDropTargetProps {
  active: boolean;
  description: string;
  icon: IconComponent;
  onDragOver: (event: DragEvent) => void;
  onDrop: (event: DragEvent) => void;
  title: string;
}

function FileDropTarget({
  active,
  description,
  icon,
  onDragOver,
  onDrop,
  title,
}: FileDropTargetProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: as above
    <div
      className={styles.target}
      data-active={active || undefined}
      onDragOver={onDragOver}
      onDrop={onDrop}
    >
      <EmptyState icon={icon}>
        <strong>{title}</strong>
        <div>{description}</div>
      </EmptyState>
    </div>
  );
}
