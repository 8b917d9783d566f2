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
      {...rest}
      className={joinClasses(styles.input, className)}
      value={defaultValue}
      parser={parseSubstitution}
    />
  );
}
