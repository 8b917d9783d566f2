/*
 * Fills the popup of a combobox and must stand inside its root, which holds the items, filters
 * them by the typed text and hands the matches to the list.
 */
import { Combobox } from "@base-ui/react/combobox";
import { Check } from "lucide-react";
import menuStyles from "../menus/menu.module.css";
import styles from "./select.module.css";
import type { SelectOption } from "./select-option.ts";

/** The options that fit what was typed, or `emptyText` when none does. */
export function ComboboxOptions({ emptyText }: { emptyText: string }) {
  // The label is the key of an item, so two options of one list must not share it. Where `content`
  // is given, it replaces the label on screen only.
  return (
    <>
      <Combobox.Empty className={styles.empty}>{emptyText}</Combobox.Empty>
      <Combobox.List className={styles.searchList}>
        {(option: SelectOption<unknown>) => (
          <Combobox.Item
            key={option.label}
            className={menuStyles.item}
            disabled={option.disabled}
            value={option}
          >
            <span className={menuStyles.label}>{option.content ?? option.label}</span>
            <Combobox.ItemIndicator className={styles.mark}>
              <Check />
            </Combobox.ItemIndicator>
          </Combobox.Item>
        )}
      </Combobox.List>
    </>
  );
}
