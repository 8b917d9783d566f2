import { type ReactNode, useState } from "react";
import { ReadOnlyText } from "../../editor/text-editor/index.ts";
import { useAppStore } from "../../store/index.ts";
import styles from "./layer-text-view.module.css";
import { LayerViewFrame } from "./layer-view-frame.tsx";
import { findLayerTextObstacle, type LayerTextSource, takeLayerText } from "./take-layer-text.ts";

interface LayerTextViewProps {
  value: string | null;
  label: string;
  source: LayerTextSource;
  /** What an older pipeline gave can be read, but not copied. */
  isCurrent: boolean;
  isLoading: boolean;
  /** Says where there is none what to do for a text. */
  placeholder?: ReactNode;
  controls?: ReactNode;
}

/** What goes into a layer or comes out of it. */
export function LayerTextView({
  value,
  label,
  source,
  isCurrent,
  isLoading,
  placeholder,
  controls,
}: LayerTextViewProps) {
  const store = useAppStore();
  // What was there stays until the next text is.
  const [latest, setLatest] = useState(value);
  if (!isLoading && latest !== value) setLatest(value);
  return (
    <LayerViewFrame
      label={label}
      controls={controls}
      getCopyText={value !== null && isCurrent ? () => takeLayerText(store, source) : null}
      isLoading={isLoading}
    >
      <ReadOnlyText
        text={latest ?? ""}
        ariaLabel={label}
        findObstacle={() => findLayerTextObstacle(store, source)}
        placeholder={isLoading ? undefined : placeholder}
        className={styles.editor}
      />
    </LayerViewFrame>
  );
}
