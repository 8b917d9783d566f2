import type { ComponentProps, ReactNode } from "react";
import { BaseButton, joinClasses, Tooltip, type TooltipProps } from "../ui/index.ts";
import styles from "./rail-button.module.css";

interface RailButtonProps extends Omit<ComponentProps<typeof BaseButton>, "className"> {
  /** Names the button, and says what it is in a tooltip. */
  label: string;
  tooltipDirection?: TooltipProps["direction"];
  className?: string;
  /** The icon. */
  children: ReactNode;
}

/** The look of an entry of a rail, for what is no button. */
export const railButtonClass = styles.button;

/** An entry of one of the rails at the edges of the page. */
export function RailButton({
  label,
  tooltipDirection = "right",
  className,
  ...rest
}: RailButtonProps) {
  return (
    <Tooltip text={label} direction={tooltipDirection}>
      <BaseButton aria-label={label} className={joinClasses(styles.button, className)} {...rest} />
    </Tooltip>
  );
}
