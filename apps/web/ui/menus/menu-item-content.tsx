import { ExternalLink } from "lucide-react";
import type { ReactNode } from "react";
import type { IconComponent } from "../icons/icon.ts";
import { SpinnerIcon } from "../indicators/spinner.tsx";
import styles from "./menu.module.css";

export interface MenuItemContentProps {
  children?: ReactNode;
  icon?: IconComponent;
  endAdornment?: ReactNode;
  /** Shows a spinner in place of the icon. */
  isLoading?: boolean;
  /** Leads out of the application, which a mark says if nothing else stands at the end. */
  external?: boolean;
}

/** What every entry of a menu holds: icon, label, and something at the end. */
export function MenuItemContent({
  children,
  icon,
  endAdornment = null,
  isLoading = false,
  external = false,
}: MenuItemContentProps) {
  const Icon = isLoading ? SpinnerIcon : icon;
  const end = endAdornment ?? (external && <ExternalLink />);
  return (
    <>
      {Icon && <Icon className={styles.icon} />}
      <span className={styles.label}>{children}</span>
      {end && <span className={styles.end}>{end}</span>}
    </>
  );
}
