import type { EditorView } from "@codemirror/view";
import { parseSubstitution } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { PatternField, type PatternFieldProps } from "../editor/pattern/index.ts";
import { joinClasses } from "../ui/index.ts";
import styles from "./substitution-input.module.css";

export interface SubstitutionInputProps extends Omit<PatternFieldProps, "value" | "parser"> {
  /** A new value replaces the text; while the user types, the text runs ahead of it. */
  defaultValue: string;
  /** The text says what to take out of each match, not what to put in its place. */
  extractionMode?: boolean;
}

/** Writes the line breaks within a pasted text as every flavour's replacement has them: the field has one line. */
function pasteLines(text: string, view: EditorView): boolean {
  const lines = text.replace(/(\r\n?|\n)$/, "").split(/\r\n?|\n/);
  if (lines.length === 1) return false;
  view.dispatch({
    ...view.state.replaceSelection(lines.join("\\n")),
    scrollIntoView: true,
    userEvent: "input.paste",
  });
  return true;
}

/** One line for a replacement, in the language of the pattern's flavour. */
export function SubstitutionInput({
  defaultValue,
  extractionMode = false,
  className,
  ...rest
}: SubstitutionInputProps) {
  return (
    <PatternField
      singleLine
      wrapLines={false}
      wrapPlaceholder={false}
      ariaLabel={extractionMode ? t("Extraction template") : t("Replacement")}
      placeholder={
        extractionMode
          ? t("Enter your extraction template here")
          : t("Insert your replacement value here")
      }
      onPaste={pasteLines}
      {...rest}
      className={joinClasses(styles.input, className)}
      value={defaultValue}
      parser={parseSubstitution}
    />
  );
}
