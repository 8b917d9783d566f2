/*
 * Offers a single choice behind a button, with the search input inside the popup. The caller holds
 * the chosen value, which is matched to its option object for the combobox, and a pick goes back
 * as that option's value. The typed text stays within the combobox, which filters the options by
 * their labels.
 */
import { Combobox } from "@base-ui/react/combobox";
import { Search } from "lucide-react";
import { joinClasses } from "../class-names.ts";
import menuStyles from "../menus/menu.module.css";
import { ComboboxOptions } from "./combobox-options.tsx";
import styles from "./select.module.css";
import type { SelectOption } from "./select-option.ts";
import { SelectTrigger, type SelectTriggerLook } from "./select-trigger.tsx";

interface SearchableSelectProps<Value> extends SelectTriggerLook {
  disabled?: boolean;
  /** Shown when no option matches what was typed. */
  emptyText: string;
  onValueChange: (value: Value) => void;
  options: readonly SelectOption<Value>[];
  placeholder?: string;
  searchPlaceholder: string;
  /**
   * Compared by `===`, so an object must be the very one that `options` holds. A value that no
   * option has counts as no choice, and the placeholder shows.
   */
  value?: Value | null;
}

/** One choice out of a list that is too long to read through. */
export function SearchableSelect<Value>({
  disabled,
  emptyText,
  onValueChange,
  options,
  placeholder,
  searchPlaceholder,
  value = null,
  ...look
}: SearchableSelectProps<Value>) {
  return (
    <Combobox.Root
      // Enter takes the first option that fits what was typed.
      autoHighlight
      disabled={disabled}
      highlightItemOnHover={false}
      items={options}
      value={options.find((option) => option.value === value) ?? null}
      isItemEqualToValue={(option, chosen) => option.value === chosen.value}
      itemToStringLabel={({ label }) => label}
      onValueChange={(option) => {
        // A cleared choice arrives as null and is not passed on, so the caller's value stays. The
        // test is on the option, not on its value: 0 or an empty string still gets through.
        if (option) onValueChange(option.value);
      }}
    >
      <Combobox.Trigger render={<SelectTrigger {...look} />}>
        <Combobox.Value placeholder={placeholder} />
      </Combobox.Trigger>
      <Combobox.Portal>
        <Combobox.Positioner
          className={menuStyles.positioner}
          align="start"
          sideOffset={4}
          collisionPadding={12}
        >
          <Combobox.Popup
            className={joinClasses(menuStyles.popup, styles.searchPopup)}
            aria-label={look["aria-label"]}
          >
            <div className={styles.search}>
              <Search />
              <Combobox.Input aria-label={searchPlaceholder} placeholder={searchPlaceholder} />
            </div>
            <ComboboxOptions emptyText={emptyText} />
          </Combobox.Popup>
        </Combobox.Positioner>
      </Combobox.Portal>
    </Combobox.Root>
  );
}
