/*
 * Shows the state of a unit test as an icon with a spoken name, both taken from one table.
 */
import { t } from "@sievelab/translations";
import { Check, Circle, X } from "lucide-react";
import type { IconComponent } from "../icons/icon.ts";
import { SpinnerIcon } from "./spinner.tsx";
import styles from "./test-status-icon.module.css";

/** How a unit test stands. */
type TestStatus = "passed" | "failed" | "running" | "queued";

/**
 * The names are functions so that `t` runs at each render, not once when the module loads.
 */
const looks: Record<TestStatus | "pending", { icon: IconComponent; name: () => string }> = {
  passed: { icon: Check, name: () => t("Test passed") },
  failed: { icon: X, name: () => t("Test failed") },
  running: { icon: SpinnerIcon, name: () => t("Test running") },
  queued: { icon: Circle, name: () => t("Test queued") },
  pending: { icon: Circle, name: () => t("Test pending") },
};

/** The sign of a unit test; null is one that has not run yet. */
export function TestStatusIcon({ testStatus }: { testStatus: TestStatus | null }) {
  const { icon: Icon, name } = looks[testStatus ?? "pending"];
  // The attribute gets the raw prop: for null React leaves `data-status` out, though the name
  // comes from `pending`.
  return (
    <span role="img" aria-label={name()} className={styles.icon} data-status={testStatus}>
      <Icon />
    </span>
  );
}
