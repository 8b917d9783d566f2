import { Menu } from "@base-ui/react/menu";
import { Check, ChevronRight } from "lucide-react";
import type { ComponentProps, ReactNode } from "react";
import { Link, type LinkProps } from "../buttons/link.tsx";
import { joinClasses } from "../class-names.ts";
import type { IconComponent } from "../icons/icon.ts";
import styles from "./menu.module.css";
import { MenuItemContent, type MenuItemContentProps } from "./menu-item-content.tsx";
import { MenuPopup } from "./menu-popup.tsx";

const button = <button type="button" />;

interface MenuItemProps
  extends Omit<ComponentProps<typeof Menu.Item>, "className" | "children">,
    MenuItemContentProps {
  className?: string;
  variant?: "default" | "danger";
}

/** An entry that does something and closes the menu. */
export function MenuItem({
  children,
  className,
  disabled = false,
  endAdornment,
  icon,
  isLoading = false,
  external,
  render = button,
  variant = "default",
  ...rest
}: MenuItemProps) {
  return (
    <Menu.Item
      nativeButton
      className={joinClasses(styles.item, className)}
      data-variant={variant}
      disabled={disabled || isLoading}
      aria-busy={isLoading}
      render={render}
      {...rest}
    >
      <MenuItemContent {...{ icon, endAdornment, isLoading, external }}>{children}</MenuItemContent>
    </Menu.Item>
  );
}

interface MenuRadioGroupProps {
  children: ReactNode;
  disabled?: boolean;
  label: string;
  /** Hears only of real changes, not of a press on the entry that is chosen already. */
  onValueChange: (value: string) => void;
  value: string;
}

/** Entries of which one is chosen. */
export function MenuRadioGroup({
  children,
  disabled,
  label,
  onValueChange,
  value,
}: MenuRadioGroupProps) {
  return (
    <Menu.RadioGroup
      aria-label={label}
      disabled={disabled}
      value={value}
      onValueChange={(chosen: string) => {
        if (chosen !== value) onValueChange(chosen);
      }}
    >
      {children}
    </Menu.RadioGroup>
  );
}

interface MenuChoiceProps {
  children: ReactNode;
  className?: string;
  disabled?: boolean;
  icon?: IconComponent;
}

/** One of the entries of a radio group; choosing it closes the menu. */
export function MenuRadioItem({
  children,
  className,
  icon,
  disabled,
  onHighlight,
  value,
}: MenuChoiceProps & { value: string; onHighlight?: () => void }) {
  return (
    <Menu.RadioItem
      nativeButton
      closeOnClick
      className={joinClasses(styles.item, className)}
      disabled={disabled}
      onFocus={onHighlight}
      value={value}
      render={button}
    >
      <MenuItemContent icon={icon} endAdornment={<Menu.RadioItemIndicator render={<Check />} />}>
        {children}
      </MenuItemContent>
    </Menu.RadioItem>
  );
}

interface MenuCheckboxItemProps extends MenuChoiceProps {
  checked: boolean;
  onCheckedChange: (checked: boolean) => void;
}

/** An entry that is on or off; the menu stays open for the next one. */
export function MenuCheckboxItem({
  checked,
  children,
  className,
  disabled,
  icon,
  onCheckedChange,
}: MenuCheckboxItemProps) {
  return (
    <Menu.CheckboxItem
      nativeButton
      className={joinClasses(styles.item, className)}
      checked={checked}
      disabled={disabled}
      onCheckedChange={(isChecked) => onCheckedChange(isChecked)}
      render={button}
    >
      <MenuItemContent
        icon={icon}
        // It keeps its room, or the menu would grow under the pointer.
        endAdornment={<Check visibility={checked ? undefined : "hidden"} />}
      >
        {children}
      </MenuItemContent>
    </Menu.CheckboxItem>
  );
}

interface SubmenuProps {
  children: ReactNode;
  icon?: IconComponent;
  /** The label of the entry that opens it. */
  trigger: ReactNode;
}

/** An entry that opens further entries beside it. */
export function Submenu({ children, icon, trigger }: SubmenuProps) {
  return (
    <Menu.SubmenuRoot>
      <Menu.SubmenuTrigger nativeButton className={styles.item} render={button}>
        <MenuItemContent icon={icon} endAdornment={<ChevronRight />}>
          {trigger}
        </MenuItemContent>
      </Menu.SubmenuTrigger>
      <MenuPopup side="right" align="start">
        {children}
      </MenuPopup>
    </Menu.SubmenuRoot>
  );
}

interface MenuLinkItemProps extends Omit<LinkProps, "noTheme" | "withExternalIcon"> {
  disabled?: boolean;
  icon?: IconComponent;
  endAdornment?: ReactNode;
  /** Leads to where the user is already. */
  isActive?: boolean;
  /** Opens a new window unless a `target` is given. */
  external?: boolean;
}

/** An entry that leads somewhere. */
export function MenuLinkItem({
  children,
  className,
  disabled = false,
  icon,
  endAdornment,
  isActive = false,
  external = false,
  target = external ? "_blank" : undefined,
  ...link
}: MenuLinkItemProps) {
  const content = {
    icon,
    external,
    endAdornment: isActive ? <Check /> : endAdornment,
  };
  const current = isActive ? "page" : undefined;
  // Without its address it cannot be followed by any way that a browser knows.
  if (disabled) {
    return (
      <MenuItem
        disabled
        closeOnClick={false}
        className={className}
        aria-current={current}
        {...content}
      >
        {children}
      </MenuItem>
    );
  }
  return (
    <Menu.LinkItem
      closeOnClick
      className={joinClasses(styles.item, className)}
      aria-current={current}
      render={<Link noTheme target={target} {...link} />}
    >
      <MenuItemContent {...content}>{children}</MenuItemContent>
    </Menu.LinkItem>
  );
}
