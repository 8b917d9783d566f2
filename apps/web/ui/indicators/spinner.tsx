import { Progress } from "@base-ui/react/progress";
import { t } from "@sievelab/translations";
import { LoaderCircle } from "lucide-react";
import type { ComponentProps } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./spinner.module.css";

/** The turning sign of a busy control, which says by itself that it is busy. */
export function SpinnerIcon({ className, ...rest }: ComponentProps<typeof LoaderCircle>) {
  return (
    <LoaderCircle aria-hidden="true" className={joinClasses(styles.icon, className)} {...rest} />
  );
}

interface SpinnerProps extends Omit<ComponentProps<typeof Progress.Root>, "value" | "className"> {
  className?: string;
  size?: "medium" | "small" | "tiny";
}

/** Says that something is under way and nobody knows how long it takes. */
export function Spinner({ className, size = "medium", ...rest }: SpinnerProps) {
  const label = rest["aria-hidden"] ? undefined : (rest["aria-label"] ?? t("Loading..."));
  return (
    <Progress.Root
      {...rest}
      value={null}
      aria-label={label}
      className={joinClasses(styles.spinner, className)}
      data-size={size}
    >
      <SpinnerIcon />
    </Progress.Root>
  );
}
