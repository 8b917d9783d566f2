import type { EditorView } from "@codemirror/view";
import { type ReactNode, useRef } from "react";
import { CopyButton, joinClasses } from "../../ui/index.ts";
import { getDocumentText } from "../text-editor/index.ts";
import {
  RegexPatternEditor,
  type RegexPatternEditorProps,
} from "./pattern-editor/regex-pattern-editor.tsx";
import styles from "./pattern-field.module.css";

export interface PatternFieldProps extends RegexPatternEditorProps {
  value: string;
  /** Stand beside the text, within the field. */
  before?: ReactNode;
  after?: ReactNode;
  disabled?: boolean;
  /** Makes what is copied of the text; the text itself when left out. */
  toCopyText?: (text: string) => string | Promise<string>;
}

/** A field for what is read as a pattern or a replacement, with a button that copies it. */
export function PatternField({
  before,
  after,
  disabled = false,
  readOnly = false,
  toCopyText = (text) => text,
  className,
  onCreate,
  ...rest
}: PatternFieldProps) {
  const editor = useRef<EditorView>(null);
  const isLocked = readOnly || disabled;

  function getCopyText(): string | Promise<string> | null {
    const text = editor.current && getDocumentText(editor.current.state);
    return text ? toCopyText(text) : null;
  }

  return (
    <div
      className={joinClasses(styles.field, className)}
      data-read-only={isLocked || undefined}
      data-disabled={disabled || undefined}
      aria-disabled={disabled || undefined}
    >
      {before}
      <RegexPatternEditor
        {...rest}
        className={styles.text}
        readOnly={isLocked}
        onCreate={(view) => {
          editor.current = view;
          onCreate?.(view);
        }}
      />
      {after}
      <CopyButton className={styles.copy} disabled={rest.value === ""} getCopyText={getCopyText} />
    </div>
  );
}
