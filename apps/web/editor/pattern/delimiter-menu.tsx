/*
 * Shows the opening delimiter as a button that opens a list of those the flavor allows. The choice
 * goes to the parent, which passes the new delimiter back in; nothing is stored here. A last entry
 * opens the settings dialog at the default delimiter, which is separate from the choice for this
 * pattern.
 */
import { Menu } from "@base-ui/react/menu";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { ChevronDown, Settings } from "lucide-react";
import { settingsDialogHandle } from "../../connections/index.ts";
import { getDelimiterPair, getFlavorInfo } from "../../engines/index.ts";
import {
  BaseButton,
  MenuItem,
  MenuPopup,
  MenuRadioGroup,
  MenuRadioItem,
  MenuSeparator,
  Tooltip,
} from "../../ui/index.ts";
import { DelimiterLabel } from "./delimiter-label.tsx";
import styles from "./regex-input.module.css";

interface DelimiterMenuProps {
  flavor: RegexFlavor;
  delimiter: string;
  /**
   * Gets the whole delimiter as the flavor lists it, not the opening half that the button shows.
   */
  onChange: (delimiter: string) => void;
  disabled?: boolean;
}

/** Stands before the pattern as its opening delimiter, and chooses another one. */
export function DelimiterMenu({
  flavor,
  delimiter,
  onChange,
  disabled = false,
}: DelimiterMenuProps) {
  const { delimiters } = getFlavorInfo(flavor);
  // Only the first half of the pair is needed, as this button stands before the pattern. The menu
  // compares its entries with the full delimiter instead.
  const [opening] = getDelimiterPair(flavor, delimiter);
  // With a single delimiter there is nothing to choose, so the button is disabled and loses its
  // arrow and tooltip. The entry for the default delimiter is then out of reach here too, as the
  // menu does not open.
  const isDisabled = disabled || delimiters.length < 2;
  return (
    <Menu.Root>
      <Tooltip text={t("Change delimiter")} disabled={isDisabled}>
        <Menu.Trigger
          disabled={isDisabled}
          aria-label={t("Regex delimiter")}
          className={styles.delimiter}
          render={<BaseButton />}
        >
          {!isDisabled && <ChevronDown className={styles.chevron} aria-hidden />}
          {opening}
        </Menu.Trigger>
      </Tooltip>
      <MenuPopup align="start">
        <MenuRadioGroup label={t("Delimiters")} value={delimiter} onValueChange={onChange}>
          {delimiters.map((listed) => (
            <MenuRadioItem key={listed} value={listed}>
              <DelimiterLabel flavor={flavor} delimiter={listed} />
            </MenuRadioItem>
          ))}
        </MenuRadioGroup>
        <MenuSeparator />
        <MenuItem
          icon={Settings}
          onClick={() => settingsDialogHandle.openWithPayload("defaultDelimiter")}
        >
          {t("Edit Default Delimiter")}
        </MenuItem>
      </MenuPopup>
    </Menu.Root>
  );
}
