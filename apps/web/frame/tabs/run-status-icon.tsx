import {
  Circle,
  CircleAlert,
  CircleCheck,
  CircleDashed,
  CircleDot,
  CircleMinus,
  CircleSlash,
} from "lucide-react";
import { memo, useEffect, useState } from "react";
import { type IconComponent, joinClasses, SpinnerIcon } from "../../ui/index.ts";
import styles from "./run-status-icon.module.css";

/** How the work behind a tab, a layer or a test stands; "negative" ended without finding anything. */
export type RunStatus =
  | "idle"
  | "navigating"
  | "queued"
  | "running"
  | "success"
  | "negative"
  | "error"
  | "blocked"
  | "disabled";

const looks: Record<RunStatus, { icon: IconComponent; color?: string }> = {
  idle: { icon: Circle },
  navigating: { icon: Circle },
  queued: { icon: CircleDot, color: styles.waiting },
  running: { icon: CircleDot, color: styles.waiting },
  success: { icon: CircleCheck, color: styles.success },
  negative: { icon: CircleMinus, color: styles.negative },
  error: { icon: CircleAlert, color: styles.error },
  blocked: { icon: CircleSlash },
  disabled: { icon: CircleDashed },
};

/** In milliseconds. What runs at every key press would flicker otherwise. */
const SPINNER_DELAY = 25;

interface RunStatusIconProps {
  status: RunStatus;
  /** Stands in the place of the status's own sign, and takes its colour. */
  icon?: IconComponent;
}

/** The sign of a status. A short run leaves the sign of the status before it standing. */
export const RunStatusIcon = memo(function RunStatusIcon({ status, icon }: RunStatusIconProps) {
  const [settledStatus, setSettledStatus] = useState(status);
  const [isLongRun, setIsLongRun] = useState(false);
  const isRunning = status === "running";
  if (!isRunning && settledStatus !== status) setSettledStatus(status);

  useEffect(() => {
    if (!isRunning) return;
    const timer = setTimeout(() => setIsLongRun(true), SPINNER_DELAY);
    return () => {
      clearTimeout(timer);
      setIsLongRun(false);
    };
  }, [isRunning]);

  if (isRunning && isLongRun) {
    return <SpinnerIcon className={joinClasses(styles.icon, styles.waiting)} />;
  }
  const { icon: StatusIcon, color } = looks[isRunning ? settledStatus : status];
  const Icon = icon ?? StatusIcon;
  return <Icon className={joinClasses(styles.icon, color)} />;
});
