import type { ReactNode } from "react";
import type { IconComponent } from "../icons/icon.ts";
import styles from "./button.module.css";

export type ButtonVariant = "normal" | "ghost" | "subtle" | "text";
export type ButtonColor = "secondary" | "primary" | "danger";

/** What buttons and links that look like them have in common. */
export interface ButtonLook {
  text: string;
  variant?: ButtonVariant;
  color?: ButtonColor;
  className?: string;
  icon?: IconComponent;
  /** Stands after the text. */
  endAdornment?: ReactNode;
  /** Shows only the icon, if there is one, in narrow windows. */
  allowCompact?: boolean;
}

/** Icon, label and adornment of a button. */
export function ButtonContent({
  icon: Icon,
  text,
  endAdornment,
}: Pick<ButtonLook, "icon" | "text" | "endAdornment">) {
  return (
    <>
      {Icon && <Icon />}
      <span className={styles.label}>{text}</span>
      {endAdornment && <span className={styles.end}>{endAdornment}</span>}
    </>
  );
}
