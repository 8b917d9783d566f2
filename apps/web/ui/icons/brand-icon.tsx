import type { CSSProperties } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./brand-icon.module.css";
import type { IconComponent } from "./icon.ts";

/**
 * Makes an icon of a drawing, in the colour of the text around it. The drawing is fetched when the icon
 * is first shown: its outline would only make the scripts longer.
 */
export function createBrandIcon(address: string): IconComponent {
  const style: CSSProperties & Record<"--drawing", string> = { "--drawing": `url("${address}")` };
  return ({ className }) => (
    <span className={joinClasses(styles.icon, className)} style={style} aria-hidden />
  );
}
