import { Meter } from "@base-ui/react/meter";
import type { ComponentProps } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./usage-meter.module.css";

interface UsageMeterProps extends Omit<ComponentProps<typeof Meter.Root>, "className"> {
  className?: string;
  /** How much of something is used up, in percent. */
  value: number;
  /** Says by colour that little or nothing is left; the words beside the meter say it too. */
  tone?: "warning" | "exhausted";
}

/** A bar for a quantity that has a limit. */
export function UsageMeter({ value, tone, className, ...rest }: UsageMeterProps) {
  return (
    <Meter.Root
      value={value}
      className={joinClasses(styles.meter, className)}
      data-tone={tone}
      {...rest}
    >
      <Meter.Track className={styles.track}>
        <Meter.Indicator className={styles.indicator} />
      </Meter.Track>
    </Meter.Root>
  );
}
