/*
 * Draws a text box of several lines, with optional tools and a length counter.
 * `useControllableValue` decides whether the caller or the field keeps the text. Typing and an
 * inserted tab both end in the same `setValue`, so the counter and `onValueChange` learn of
 * either.
 */
import { Input } from "@base-ui/react/input";
import type { ComponentProps, KeyboardEvent, ReactNode, Ref } from "react";
import { joinClasses } from "../class-names.ts";
import { useUiEnvironment } from "../ui-environment.tsx";
import { LengthCounter } from "./length-counter.tsx";
import styles from "./text-field.module.css";
import type { TextFieldProps } from "./text-input.tsx";
import { useControllableValue } from "./use-controllable-value.ts";

interface TextAreaOptions extends TextFieldProps {
  ref?: Ref<HTMLTextAreaElement>;
  /** Stand over the text, in the same box. */
  tools?: ReactNode;
}

type TextAreaProps = TextAreaOptions & Omit<ComponentProps<"textarea">, keyof TextAreaOptions>;

/** An input for several lines of text. */
export function TextArea({
  className,
  codeInput = false,
  controlClassName,
  defaultValue,
  disabled = false,
  maxLength,
  onKeyDown,
  onValueChange,
  readOnly = false,
  ref,
  showLengthCounter = false,
  size = "medium",
  style,
  tools,
  value: givenValue,
  ...rest
}: TextAreaProps) {
  const { defaultTabBehavior } = useUiEnvironment();
  const [value, setValue] = useControllableValue({
    defaultValue,
    onValueChange,
    value: givenValue,
  });
  const insertsTab = codeInput && !defaultTabBehavior && !disabled && !readOnly;

  function handleKeyDown(event: KeyboardEvent<HTMLTextAreaElement>) {
    // The caller's handler runs first and can keep the tab out by preventing the default.
    onKeyDown?.(event);
    // Shift with Tab passes through, which leaves the keyboard a way out of the field.
    if (event.defaultPrevented || event.key !== "Tab" || event.shiftKey) return;
    // Keeps the focus here, and the key from handlers further out.
    event.preventDefault();
    event.stopPropagation();
    const area = event.currentTarget;
    // Replaces the selection and puts the caret behind the tab. A change made by script fires no
    // input event, so `setValue` has to be called by hand for the state to follow.
    area.setRangeText("\t", area.selectionStart, area.selectionEnd, "end");
    setValue(area.value);
  }

  return (
    <div
      className={joinClasses(styles.field, styles.area, className)}
      style={style}
      data-size={size}
      data-readonly={disabled || readOnly || undefined}
      data-disabled={disabled || undefined}
    >
      {tools}
      <Input
        className={joinClasses(styles.control, controlClassName)}
        data-code={codeInput || undefined}
        disabled={disabled}
        value={value}
        onValueChange={setValue}
        render={
          <textarea
            {...rest}
            ref={ref}
            maxLength={maxLength}
            readOnly={readOnly}
            onKeyDown={insertsTab ? handleKeyDown : onKeyDown}
          />
        }
      />
      {showLengthCounter && <LengthCounter maxLength={maxLength} currentLength={value.length} />}
    </div>
  );
}
