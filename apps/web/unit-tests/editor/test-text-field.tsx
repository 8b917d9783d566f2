import type { EditorView, ViewUpdate } from "@codemirror/view";
import { type Ref, useCallback, useState } from "react";
import {
  isUserEdit,
  TextEditor,
  type TextEditorHandle,
  useShownDocument,
} from "../../editor/text-editor/index.ts";
import { joinClasses } from "../../ui/index.ts";
import styles from "./test-text-field.module.css";

interface TestTextFieldProps {
  /** Its name in the whole workspace. */
  documentKey: string;
  /** What the field starts with. */
  defaultValue: string;
  /** Must be stable. */
  onValueChange: (value: string) => void;
  label: string;
  placeholder: string;
  className?: string;
  ref?: Ref<TextEditorHandle>;
}

/**
 * A text of a test, as high as its lines, within reason. It is compared with a match to the last
 * character, and a field of the browser would make all line breaks the same.
 */
export function TestTextField({
  documentKey,
  defaultValue,
  onValueChange,
  label,
  placeholder,
  className,
  ref,
}: TestTextFieldProps) {
  const [view, setView] = useState<EditorView | null>(null);
  const [firstValue] = useState(defaultValue);
  useShownDocument(view, documentKey, firstValue);
  const handleChange = useCallback(
    (text: string, update: ViewUpdate) => {
      if (isUserEdit(update)) onValueChange(text);
    },
    [onValueChange],
  );
  return (
    <TextEditor
      ref={ref}
      className={joinClasses(styles.field, className)}
      ariaLabel={label}
      placeholder={placeholder}
      defaultValue={firstValue}
      onCreate={setView}
      onChange={handleChange}
    />
  );
}
