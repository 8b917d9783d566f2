import { useId } from "react";
import styles from "./help-icon.module.css";

// In the corner of the icon, where its circle leaves room.
const corner = { cx: "91.67%", cy: "8.33%" };

/** A question mark with a dot at its corner: there is something to read. */
export function HelpIcon({ className }: { className?: string }) {
  const maskId = useId();
  return (
    <svg width="1em" height="1em" overflow="visible" aria-hidden="true" className={className}>
      <mask id={maskId}>
        <rect width="100%" height="100%" fill="#fff" />
        <circle {...corner} className={styles.gap} fill="#000" />
      </mask>
      <g mask={`url(#${maskId})`}>
        {/* A drawing of its own scale: the dot and the gap around it are as large as everywhere. */}
        <svg viewBox="0 0 24 24" className={styles.sign} aria-hidden="true">
          <circle cx="12" cy="12" r="10" />
          <path d="M9.09 9a3 3 0 0 1 5.83 1c0 2-3 3-3 3M12 17h.01" />
        </svg>
      </g>
      <circle {...corner} className={styles.dot} />
    </svg>
  );
}
