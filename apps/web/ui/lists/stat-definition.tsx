import type { ReactNode } from "react";
import styles from "./stat-definition.module.css";

interface StatDefinitionProps {
  label: ReactNode;
  value: ReactNode;
  detail?: ReactNode;
}

/** One figure of a description list, with what it counts. */
export function StatDefinition({ label, value, detail }: StatDefinitionProps) {
  return (
    <div className={styles.stat}>
      <dt>{label}</dt>
      <dd>
        <strong>{value}</strong>
      </dd>
      {detail && <dd className={styles.detail}>{detail}</dd>}
    </div>
  );
}
