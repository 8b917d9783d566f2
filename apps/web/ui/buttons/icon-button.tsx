import { Toolbar } from "@base-ui/react/toolbar";
import { type ComponentProps, cloneElement, isValidElement, type ReactElement } from "react";
import { joinClasses } from "../class-names.ts";
import type { IconComponent } from "../icons/icon.ts";
import { SpinnerIcon } from "../indicators/spinner.tsx";
import { formatAriaKeyShortcuts, type ShortcutChords } from "../tooltips/key-names.ts";
import { Tooltip, type TooltipProps } from "../tooltips/tooltip.tsx";
import { useUiEnvironment } from "../ui-environment.tsx";
import { BaseButton } from "./base-button.ts";
import styles from "./icon-button.module.css";

export interface IconButtonProps extends Omit<ComponentProps<typeof BaseButton>, "className"> {
  /** Explains the button, and names it unless it has an `aria-label`. */
  tooltip?: string;
  tooltipDirection?: TooltipProps["direction"];
  /** Shown as a hint only: whoever owns the action binds its keys. */
  shortcut?: ShortcutChords;
  className?: string;
  iconClassName?: string;
  loading?: boolean;
  /** Only a `normal` button can be filled, which `color="primary"` does. */
  variant?: "normal" | "ghost" | "subtle";
  padding?: "small" | "medium" | "none";
  color?: "blue" | "green" | "orange" | "red" | "primary" | "light";
  /** The outline of a filled button. */
  shape?: "circle" | "square";
  icon?: IconComponent | ReactElement<{ className?: string }>;
}

function renderIcon(icon: IconButtonProps["icon"], className: string | undefined) {
  if (!icon) return null;
  if (isValidElement<{ className?: string }>(icon)) {
    return cloneElement(icon, { className: joinClasses(className, icon.props.className) });
  }
  const Icon = icon;
  return <Icon className={className} />;
}

/** A button with an icon for a label, and its name in a tooltip. */
export function IconButton({
  tooltip,
  tooltipDirection,
  shortcut,
  className,
  iconClassName,
  disabled = false,
  focusableWhenDisabled = false,
  loading = false,
  variant = "normal",
  padding = "small",
  color,
  shape = "circle",
  icon,
  children,
  "aria-label": label = tooltip,
  ...rest
}: IconButtonProps) {
  const { platform, shortcutsDisabled } = useUiEnvironment();
  const isBusy = disabled || loading;
  const activeShortcut = isBusy || shortcutsDisabled ? undefined : shortcut;
  const button = (
    <BaseButton
      className={joinClasses(styles.button, className)}
      data-variant={variant}
      data-padding={padding}
      data-color={color}
      data-shape={variant === "normal" ? shape : undefined}
      disabled={isBusy}
      // A tooltip must be readable by keyboard also while it explains why nothing can be pressed.
      focusableWhenDisabled={focusableWhenDisabled || loading || Boolean(disabled && tooltip)}
      aria-busy={loading}
      aria-label={label}
      aria-keyshortcuts={activeShortcut && formatAriaKeyShortcuts(activeShortcut, platform)}
      {...rest}
    >
      <span className={styles.icon}>
        {loading ? <SpinnerIcon className={iconClassName} /> : renderIcon(icon, iconClassName)}
      </span>
      {children}
    </BaseButton>
  );
  if (!tooltip) return button;
  return (
    <Tooltip text={tooltip} direction={tooltipDirection} shortcut={activeShortcut} multiline>
      {button}
    </Tooltip>
  );
}

/** An icon button of a toolbar, in which the arrow keys move the focus. */
export function ToolbarIconButton({ disabled, ...rest }: IconButtonProps) {
  return <Toolbar.Button disabled={disabled} render={<IconButton {...rest} />} />;
}
