import type { EditorView } from "@codemirror/view";
import { type ReactNode, useDeferredValue, useLayoutEffect, useState } from "react";
import { replaceEditorText, TextEditor } from "../../editor/text-editor/index.ts";
import { useAppSelector } from "../../store/index.ts";
import styles from "./layer-text-view.module.css";
import { LayerViewFrame } from "./layer-view-frame.tsx";

interface LayerTextViewProps {
  value: string | null;
  label: string;
  /** False for what an older pipeline gave: it can be read, but not copied. */
  isCurrent: boolean;
  isLoading: boolean;
  /** Says what to do for a text. */
  placeholder: string;
  controls?: ReactNode;
}

/** What goes into a layer or comes out of it. */
export function LayerTextView({
  value,
  label,
  isCurrent,
  isLoading,
  placeholder,
  controls,
}: LayerTextViewProps) {
  const { wrapLines, testAreaLineNumbers } = useAppSelector(({ settings }) => settings);
  const [view, setView] = useState<EditorView | null>(null);
  const [firstText] = useState(value ?? "");
  // What was there stays until the next text is. A long one takes a while: first the page is drawn.
  const [latest, setLatest] = useState(value);
  if (!isLoading && latest !== value) setLatest(value);
  const shown = useDeferredValue(latest ?? "");
  useLayoutEffect(() => {
    replaceEditorText(view, shown, { preserveScroll: true });
  }, [view, shown]);
  return (
    <LayerViewFrame
      label={label}
      controls={controls}
      copyText={isCurrent ? value : null}
      isLoading={isLoading}
    >
      <TextEditor
        readOnly
        searchable
        showMatchInfo
        wrapLines={wrapLines}
        showLineNumbers={testAreaLineNumbers}
        ariaLabel={label}
        defaultValue={firstText}
        placeholder={value === null && !isLoading ? placeholder : undefined}
        className={styles.editor}
        onCreate={setView}
      />
    </LayerViewFrame>
  );
}
