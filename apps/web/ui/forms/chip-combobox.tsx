/*
 * Lets the user pick several options by typing, while the caller holds both the choices and the
 * typed text. The caller's values are turned into option objects for the combobox, and a change
 * goes back as the full list of values, not as a difference. Closing the list by going elsewhere
 * is told apart from the other ways of closing it.
 */
import { Combobox } from "@base-ui/react/combobox";
import { t } from "@sievelab/translations";
import { ChevronDown, X } from "lucide-react";
import { useRef } from "react";
import { joinClasses } from "../class-names.ts";
import menuStyles from "../menus/menu.module.css";
import chipStyles from "./chip.module.css";
import styles from "./chip-combobox.module.css";
import { ComboboxOptions } from "./combobox-options.tsx";
import type { SelectOption } from "./select-option.ts";

interface ChipComboboxProps {
  "aria-label": string;
  disabled?: boolean;
  /** Shown when no option matches what was typed. */
  emptyText: string;
  /**
   * Controlled: the caller must store what `onInputValueChange` hands over and pass it back, or
   * typing changes nothing.
   */
  inputValue: string;
  /** In UTF-16 code units. */
  maxLength?: number;
  onInputValueChange: (text: string) => void;
  /** The user goes on elsewhere; what they have typed is about to go. */
  onLeave?: () => void;
  onValueChange: (values: string[]) => void;
  /**
   * Their values must differ: the first option with a value is the one found, and the chips use
   * the value as their key.
   */
  options: readonly SelectOption[];
  /**
   * Shows only while there is no chip in the field.
   */
  placeholder?: string;
  /** Names the button that opens the list. */
  suggestionsLabel: string;
  /** Values without an option are not shown. */
  value: readonly string[];
}

/** Any number of choices, found by typing; each stands before the input and can be taken away. */
export function ChipCombobox({
  "aria-label": label,
  disabled,
  emptyText,
  inputValue,
  maxLength,
  onInputValueChange,
  onLeave,
  onValueChange,
  options,
  placeholder,
  suggestionsLabel,
  value,
}: ChipComboboxProps) {
  // Filled by the input group, so that the list lines up with the whole field, chips included,
  // whatever the place of the input in it.
  const field = useRef<HTMLDivElement>(null);
  // Looks up the option of each value, in the order of `value`. A value without an option gives an
  // empty array, which flatMap drops: with the options a and b, the values b and x leave only b.
  // The next change is built from this shorter list, so x is missing from what the caller hears
  // then.
  const chosen = value.flatMap((each) => options.find((option) => option.value === each) ?? []);
  return (
    <Combobox.Root
      multiple
      autoHighlight
      highlightItemOnHover={false}
      disabled={disabled}
      items={options}
      value={chosen}
      isItemEqualToValue={(option, other) => option.value === other.value}
      itemToStringLabel={(option) => option.label}
      onValueChange={(next, { reason }) => {
        // Escape would take all choices away; it is pressed to close the list.
        if (reason !== "escape-key") onValueChange(next.map((option) => option.value));
      }}
      onOpenChange={(isOpen, { reason }) => {
        // Escape closes the list too but does not count as leaving, since the user is still in the
        // field.
        if (!isOpen && (reason === "outside-press" || reason === "focus-out")) onLeave?.();
      }}
      inputValue={inputValue}
      onInputValueChange={(text) => onInputValueChange(text)}
    >
      <Combobox.InputGroup ref={field} className={styles.field}>
        <Combobox.Chips className={styles.chips}>
          {chosen.map((option) => (
            <Combobox.Chip
              key={option.value}
              aria-label={option.label}
              className={joinClasses(chipStyles.chip, styles.chip)}
            >
              <span className={chipStyles.text}>{option.label}</span>
              <Combobox.ChipRemove
                className={chipStyles.remove}
                aria-label={t("Remove {1}", option.label)}
              >
                <X />
              </Combobox.ChipRemove>
            </Combobox.Chip>
          ))}
          <Combobox.Input
            aria-label={label}
            className={styles.input}
            maxLength={maxLength}
            placeholder={chosen.length === 0 ? placeholder : undefined}
          />
        </Combobox.Chips>
        <Combobox.Trigger aria-label={suggestionsLabel} className={styles.trigger}>
          <ChevronDown />
        </Combobox.Trigger>
      </Combobox.InputGroup>
      <Combobox.Portal>
        <Combobox.Positioner
          anchor={field}
          className={menuStyles.positioner}
          align="start"
          sideOffset={4}
          collisionPadding={12}
        >
          <Combobox.Popup className={joinClasses(menuStyles.popup, styles.popup)}>
            <ComboboxOptions emptyText={emptyText} />
          </Combobox.Popup>
        </Combobox.Positioner>
      </Combobox.Portal>
    </Combobox.Root>
  );
}
