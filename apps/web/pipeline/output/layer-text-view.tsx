import { type ReactNode, useState } from "react";
import { ReadOnlyText } from "../../editor/text-editor/index.ts";
import type { CopyText } from "../../ui/index.ts";
import styles from "./layer-text-view.module.css";
import { LayerViewFrame } from "./layer-view-frame.tsx";

interface LayerTextViewProps {
  value: string | null;
  label: string;
  /** Null for what an older pipeline gave: it can be read, but not copied. */
  getCopyText: (() => CopyText) | null;
  isLoading: boolean;
  /** Says where there is none what to do for a text. */
  placeholder?: ReactNode;
  controls?: ReactNode;
}

/** What goes into a layer or comes out of it. */
export function LayerTextView({
  value,
  label,
  getCopyText,
  isLoading,
  placeholder,
  controls,
}: LayerTextViewProps) {
  // What was there stays until the next text is.
  const [latest, setLatest] = useState(value);
  if (!isLoading && latest !== value) setLatest(value);
  return (
    <LayerViewFrame
      label={label}
      controls={controls}
      getCopyText={value === null ? null : getCopyText}
      isLoading={isLoading}
    >
      <ReadOnlyText
        text={latest ?? ""}
        ariaLabel={label}
        placeholder={isLoading ? undefined : placeholder}
        className={styles.editor}
      />
    </LayerViewFrame>
  );
}
