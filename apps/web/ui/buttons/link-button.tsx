/*
 * Gives a link the looks of a button by borrowing the button's stylesheet and content, while
 * `Link` still decides how the address is followed.
 */
import { joinClasses } from "../class-names.ts";
import styles from "./button.module.css";
import { ButtonContent, type ButtonLook } from "./button-content.tsx";
import { Link, type LinkProps } from "./link.tsx";

/**
 * `noTheme` cannot be passed, since the link's own look would mix with the button's.
 */
type LinkButtonProps = ButtonLook & Omit<LinkProps, keyof ButtonLook | "noTheme">;

/** A link that looks like a button. */
export function LinkButton({
  text,
  variant = "normal",
  color = "secondary",
  className,
  icon,
  endAdornment,
  allowCompact = false,
  ...rest
}: LinkButtonProps) {
  return (
    <Link
      noTheme
      className={joinClasses(styles.button, className)}
      data-variant={variant}
      data-color={color}
      data-compact={(allowCompact && icon !== undefined) || undefined}
      aria-label={text}
      {...rest}
    >
      <ButtonContent icon={icon} text={text} endAdornment={endAdornment} />
    </Link>
  );
}
