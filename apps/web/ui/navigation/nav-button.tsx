/*
 * Renders a navigation row as a button, with the same content layout as the link rows. Loading
 * disables it just as `disabled` does.
 */
import type { ComponentProps } from "react";
import { BaseButton } from "../buttons/base-button.ts";
import { joinClasses } from "../class-names.ts";
import { Tooltip } from "../tooltips/tooltip.tsx";
import styles from "./nav-item.module.css";
import { NavItemContent, type NavItemLook } from "./nav-item-content.tsx";

interface NavButtonProps
  extends NavItemLook,
    Omit<ComponentProps<typeof BaseButton>, keyof NavItemLook> {
  /** Opens a submenu. */
  submenu?: boolean;
}

/** A row of a navigation list that does something. */
export function NavButton({
  children,
  className,
  disabled = false,
  disabledTooltip,
  endAdornment,
  icon,
  loading = false,
  submenu,
  tone,
  ...rest
}: NavButtonProps) {
  // A row that loads or has a reason to tell stays focusable, so that the focus isn't lost and the
  // keyboard reaches the tooltip. As `rest` comes last, a caller's `aria-busy` would win.
  const button = (
    <BaseButton
      className={joinClasses(styles.item, className)}
      data-tone={tone}
      disabled={disabled || loading}
      focusableWhenDisabled={loading || Boolean(disabledTooltip)}
      aria-busy={loading}
      {...rest}
    >
      <NavItemContent {...{ icon, loading, endAdornment, submenu }}>{children}</NavItemContent>
    </BaseButton>
  );
  // Loading alone brings no tooltip, since the text explains only `disabled`.
  if (!disabled || !disabledTooltip) return button;
  return (
    <Tooltip text={disabledTooltip} multiline>
      {button}
    </Tooltip>
  );
}
