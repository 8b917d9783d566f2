/*
 * Draws a labelled button on BaseButton, with its look passed to the style sheet as data
 * attributes. While loading it is disabled and shows a spinner, yet stays focusable so that
 * keyboard focus is not lost. Remaining props are spread last and so win over the attributes set
 * here.
 */
import type { ComponentProps } from "react";
import { joinClasses } from "../class-names.ts";
import { SpinnerIcon } from "../indicators/spinner.tsx";
import { BaseButton } from "./base-button.ts";
import styles from "./button.module.css";
import { ButtonContent, type ButtonLook } from "./button-content.tsx";

interface ButtonProps
  extends ButtonLook,
    Omit<ComponentProps<typeof BaseButton>, keyof ButtonLook> {
  /** Works on what it was pressed for: disabled, with a spinner in place of the icon. */
  loading?: boolean;
}

/** A button with a label on one line. */
export function Button({
  text,
  variant = "normal",
  color = "secondary",
  className,
  disabled = false,
  focusableWhenDisabled = false,
  loading = false,
  icon,
  endAdornment,
  allowCompact = false,
  ...rest
}: ButtonProps) {
  // Needs an icon, or nothing would be left to see; the text then becomes the aria-label.
  const isCompact = allowCompact && icon !== undefined;
  return (
    <BaseButton
      className={joinClasses(styles.button, className)}
      data-variant={variant}
      data-color={color}
      data-compact={isCompact || undefined}
      disabled={disabled || loading}
      focusableWhenDisabled={focusableWhenDisabled || loading}
      aria-busy={loading}
      aria-label={isCompact ? text : undefined}
      {...rest}
    >
      <ButtonContent icon={loading ? SpinnerIcon : icon} text={text} endAdornment={endAdornment} />
    </BaseButton>
  );
}
