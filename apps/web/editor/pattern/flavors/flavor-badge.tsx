/*
 * Renders a flavour's icon beside its label; the icon is hidden from screen readers because the
 * label already names the flavour.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { getFlavorInfo } from "../../../engines/index.ts";
import styles from "./flavor-badge.module.css";
import { getFlavorIcon } from "./flavor-icon.ts";

/** Names a flavour, with its sign. */
export function FlavorBadge({ flavor }: { flavor: RegexFlavor }) {
  const Icon = getFlavorIcon(flavor);
  return (
    <span className={styles.badge}>
      <Icon aria-hidden />
      {getFlavorInfo(flavor).label}
    </span>
  );
}
