import { Progress } from "@base-ui/react/progress";
import type { ComponentProps } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./progress-ring.module.css";

interface ProgressRingProps extends ComponentProps<"svg"> {
  /** In percent; without it the ring only says that something is under way. */
  progress?: number | null;
}

/** A ring that fills clockwise from the top. It is only drawn: whoever shows it says the value. */
export function ProgressRing({ progress, className, ...rest }: ProgressRingProps) {
  const isKnown = typeof progress === "number" && Number.isFinite(progress);
  const length = isKnown ? Math.min(Math.max(progress, 0), 100) : 25;
  return (
    <svg
      aria-hidden="true"
      viewBox="0 0 24 24"
      className={joinClasses(styles.ring, className)}
      data-indeterminate={isKnown ? undefined : ""}
      {...rest}
    >
      <circle className={styles.track} cx="12" cy="12" r="10" />
      <circle
        className={styles.arc}
        cx="12"
        cy="12"
        r="10"
        pathLength="100"
        // A dash of no length would still show its round ends.
        strokeDasharray={length > 0 ? `${length} 100` : "0 100"}
        strokeLinecap={length > 0 ? "round" : "butt"}
      />
    </svg>
  );
}

interface CircularProgressProps extends Omit<ComponentProps<typeof Progress.Root>, "className"> {
  className?: string;
  /** As large as an icon, or large enough to stand alone. */
  size?: "icon" | "large";
}

/** A ring whose value is also read out; null means that nobody knows how long it takes. */
export function CircularProgress({
  value,
  size = "icon",
  className,
  ...rest
}: CircularProgressProps) {
  return (
    <Progress.Root
      value={value}
      className={joinClasses(styles.progress, className)}
      data-size={size}
      {...rest}
    >
      <ProgressRing progress={value} />
    </Progress.Root>
  );
}
