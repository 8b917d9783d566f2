/*
 * Draws a div in the surface style, adding the caller's class and passing other properties
 * through.
 */
import type { ComponentProps } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./popover-surface.module.css";

/** The body of a popover. */
export function PopoverSurface({ className, ...rest }: ComponentProps<"div">) {
  return <div className={joinClasses(styles.surface, className)} {...rest} />;
}
