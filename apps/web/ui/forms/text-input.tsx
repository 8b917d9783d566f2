import { Input } from "@base-ui/react/input";
import { t } from "@sievelab/translations";
import { X } from "lucide-react";
import type { ComponentProps, CSSProperties, FocusEvent, ReactNode, Ref } from "react";
import { CopyButton } from "../buttons/copy-button.tsx";
import { IconButton } from "../buttons/icon-button.tsx";
import { joinClasses } from "../class-names.ts";
import type { IconComponent } from "../icons/icon.ts";
import { LengthCounter } from "./length-counter.tsx";
import styles from "./text-field.module.css";
import { useControllableValue } from "./use-controllable-value.ts";

/** What one-line and multi-line inputs have in common. */
export interface TextFieldProps {
  className?: string;
  /** For the input itself; `className` is for the box around it. */
  controlClassName?: string;
  /** Holds code: a pattern, a test string. */
  codeInput?: boolean;
  defaultValue?: string;
  disabled?: boolean;
  /** In UTF-16 code units. */
  maxLength?: number;
  onValueChange?: (value: string) => void;
  readOnly?: boolean;
  showLengthCounter?: boolean;
  size?: "medium" | "small";
  style?: CSSProperties;
  /** Given, the input shows this and nothing else; otherwise it keeps its own text. */
  value?: string;
}

interface TextInputOptions extends TextFieldProps {
  clearButton?: boolean;
  copyButton?: boolean;
  endAdornment?: ReactNode;
  icon?: IconComponent;
  ref?: Ref<HTMLInputElement>;
  /** Selects all of the text when the input gets the focus. */
  selectOnFocus?: boolean;
}

type TextInputProps = TextInputOptions & Omit<ComponentProps<"input">, keyof TextInputOptions>;

/** An input for one line of text. */
export function TextInput({
  className,
  clearButton = false,
  codeInput = false,
  controlClassName,
  copyButton = false,
  defaultValue,
  disabled = false,
  endAdornment,
  icon: Icon,
  maxLength,
  onFocus,
  onValueChange,
  readOnly = false,
  selectOnFocus = false,
  showLengthCounter = false,
  size = "medium",
  style,
  value: givenValue,
  ...rest
}: TextInputProps) {
  const [value, setValue] = useControllableValue({
    defaultValue,
    onValueChange,
    value: givenValue,
  });
  const isEditable = !disabled && !readOnly;

  function handleFocus(event: FocusEvent<HTMLInputElement>) {
    if (selectOnFocus) event.currentTarget.select();
    onFocus?.(event);
  }

  return (
    <div
      className={joinClasses(styles.field, styles.line, className)}
      style={style}
      data-size={size}
      data-readonly={!isEditable || undefined}
      data-disabled={disabled || undefined}
    >
      {Icon && <Icon className={styles.icon} />}
      <Input
        {...rest}
        className={joinClasses(styles.control, controlClassName)}
        data-code={codeInput || undefined}
        disabled={disabled}
        maxLength={maxLength}
        readOnly={readOnly}
        value={value}
        onValueChange={setValue}
        onFocus={handleFocus}
      />
      {endAdornment}
      {clearButton && isEditable && value !== "" && (
        <IconButton
          type="button"
          variant="ghost"
          padding="none"
          icon={X}
          aria-label={t("Clear input")}
          onClick={({ currentTarget }) => {
            // The button goes, and the next word is for this field.
            currentTarget.parentElement?.querySelector("input")?.focus();
            setValue("");
          }}
        />
      )}
      {showLengthCounter && <LengthCounter maxLength={maxLength} currentLength={value.length} />}
      {copyButton && (
        <span className={styles.copy}>
          <CopyButton copyText={value} disabled={disabled || value === ""} />
        </span>
      )}
    </div>
  );
}
