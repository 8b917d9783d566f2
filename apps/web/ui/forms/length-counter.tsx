import { joinClasses } from "../class-names.ts";
import styles from "./length-counter.module.css";

interface LengthCounterProps {
  /** Both in UTF-16 code units, as the browser counts them. */
  maxLength?: number;
  currentLength: number;
  className?: string;
}

/** How much has been typed, and how much may be. */
export function LengthCounter({ maxLength, currentLength, className }: LengthCounterProps) {
  return (
    <span className={joinClasses(styles.counter, className)}>
      {maxLength === undefined ? currentLength : `${currentLength}/${maxLength}`}
    </span>
  );
}
