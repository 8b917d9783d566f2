/*
 * Shows the closing delimiter and the current flags as one button, which opens a menu with a
 * checkbox for each flag the flavour offers. No flags are kept here: a click on an entry or a
 * press of its letter goes through setFlag, which hands the new string to onChange, and the menu
 * shows the change once the caller passes it back as flags. A last entry opens the settings dialog
 * at the default flags.
 */
import { Menu } from "@base-ui/react/menu";
import type { BaseUIEvent } from "@base-ui/react/types";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { Settings } from "lucide-react";
import { type KeyboardEvent, memo, useId } from "react";
import { settingsDialogHandle } from "../../connections/index.ts";
import { getAvailableFlags, getDelimiterPair, normalizeFlags } from "../../engines/index.ts";
import {
  BaseButton,
  MenuCheckboxItem,
  MenuItem,
  MenuPopup,
  MenuSeparator,
  Tooltip,
} from "../../ui/index.ts";
import { FlagLabel } from "./flag-label.tsx";
import styles from "./regex-input.module.css";

interface FlagsMenuProps {
  flavor: RegexFlavor;
  delimiter: string;
  flags: string;
  onChange: (flags: string) => void;
  disabled?: boolean;
}

/** Stands after the pattern as its closing delimiter and flags, and switches flags. */
export const FlagsMenu = memo(function FlagsMenu({
  flavor,
  delimiter,
  flags,
  onChange,
  disabled = false,
}: FlagsMenuProps) {
  // Ties the flags to the button as its description, since the aria-label takes the place of the
  // button's content for screen readers.
  const flagsId = useId();
  const available = getAvailableFlags(flavor);
  const [, closing] = getDelimiterPair(flavor, delimiter);

  // Turning a flag off cuts its letter out first: with "gi", switching off "g" hands "i" to
  // normalizeFlags. Turning one on leaves the merging to normalizeFlags.
  function setFlag(flag: string, isOn: boolean) {
    onChange(
      isOn ? normalizeFlags(flavor, flags, flag) : normalizeFlags(flavor, flags.replace(flag, "")),
    );
  }

  function handleKeyDown(event: BaseUIEvent<KeyboardEvent<HTMLDivElement>>) {
    const { key, ctrlKey, altKey, metaKey } = event;
    // Keys that are no flag of this flavour, such as the arrows, stay with the menu. Shift is not
    // checked, as key already tells "U" from "u".
    if (ctrlKey || altKey || metaKey || !available.has(key)) return;
    event.preventDefault();
    // The menu would look for an entry that begins with the letter.
    event.preventBaseUIHandler();
    setFlag(key, !flags.includes(key));
  }

  return (
    <Menu.Root>
      <Tooltip text={t("Set Regex Options")} disabled={disabled}>
        <Menu.Trigger
          disabled={disabled}
          aria-label={t("Regex options")}
          aria-describedby={flagsId}
          className={styles.options}
          render={<BaseButton />}
        >
          {closing}
          <span id={flagsId} className={styles.flags}>
            {flags}
          </span>
        </Menu.Trigger>
      </Tooltip>
      <MenuPopup align="end" onKeyDown={handleKeyDown}>
        {[...available].map((flag) => (
          <MenuCheckboxItem
            key={flag}
            checked={flags.includes(flag)}
            onCheckedChange={(isOn) => setFlag(flag, isOn)}
          >
            <FlagLabel flag={flag} flavor={flavor} />
          </MenuCheckboxItem>
        ))}
        <MenuSeparator />
        <MenuItem
          icon={Settings}
          onClick={() => settingsDialogHandle.openWithPayload("defaultFlags")}
        >
          {t("Edit Default Flags")}
        </MenuItem>
      </MenuPopup>
    </Menu.Root>
  );
});
