import { Menu } from "@base-ui/react/menu";
import { ChevronDown } from "lucide-react";
import type { IconComponent } from "../icons/icon.ts";
import { NewIndicator } from "../indicators/badge.tsx";
import { NavButton } from "../navigation/nav-button.tsx";
import { MenuRadioItem } from "./menu-items.tsx";
import { MenuPopup } from "./menu-popup.tsx";
import styles from "./menu-select.module.css";

interface MenuSelectItem {
  value: string;
  label: string;
  description?: string;
  icon?: IconComponent;
  isNew?: boolean;
}

interface MenuSelectProps {
  ariaLabel: string;
  className?: string;
  /** At least one. */
  items: readonly MenuSelectItem[];
  onValueChange: (value: string) => void;
  /** Chooses the first item when no item has this value. */
  value: string;
}

/** A choice whose options need more than a word: a menu behind a row of a navigation list. */
export function MenuSelect({ ariaLabel, className, items, onValueChange, value }: MenuSelectProps) {
  const chosen = items.find((item) => item.value === value) ?? items[0];
  return (
    <Menu.Root>
      <Menu.Trigger render={<NavButton className={className} endAdornment={<ChevronDown />} />}>
        {chosen?.label}
      </Menu.Trigger>
      <MenuPopup align="start" className={styles.popup}>
        <Menu.RadioGroup
          aria-label={ariaLabel}
          value={chosen?.value}
          // Compared with what the caller has, which may be none of the items.
          onValueChange={(next: string) => {
            if (next !== value) onValueChange(next);
          }}
        >
          {items.map(({ value: itemValue, label, description, icon, isNew = false }) => (
            <MenuRadioItem key={itemValue} value={itemValue} icon={icon}>
              <span className={styles.item}>
                <strong>{label}</strong>
                <NewIndicator visible={isNew} variant="badge" />
                {description && <span className={styles.description}>{description}</span>}
              </span>
            </MenuRadioItem>
          ))}
        </Menu.RadioGroup>
      </MenuPopup>
    </Menu.Root>
  );
}
