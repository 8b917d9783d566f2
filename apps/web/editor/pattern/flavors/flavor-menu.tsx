import { Menu } from "@base-ui/react/menu";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { hasRealHost } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { BookOpenText } from "lucide-react";
import type { ReactElement, ReactNode } from "react";
import { getAllFlavorInfos, getFlavorInfo, loadEngineAhead } from "../../../engines/index.ts";
import { ENGINES_DOCS_URL, useDebounced } from "../../../page/index.ts";
import {
  MenuLinkItem,
  MenuPopup,
  type MenuPopupProps,
  MenuRadioGroup,
  MenuRadioItem,
  MenuSeparator,
} from "../../../ui/index.ts";
import { getFlavorIcon } from "./flavor-icon.ts";

export interface FlavorChoiceProps {
  value: RegexFlavor;
  onValueChange: (flavor: RegexFlavor) => void;
  disabled?: boolean;
}

/** How long a flavour is looked at before its engine is loaded, in milliseconds. */
const INTEREST_DELAY = 100;

/** The flavours as entries of a menu. */
export function FlavorRadioGroup({ value, onValueChange, disabled }: FlavorChoiceProps) {
  const loadEngine = useDebounced(loadEngineAhead, INTEREST_DELAY, "cancel");
  return (
    <MenuRadioGroup
      label={t("Flavor")}
      value={value}
      disabled={disabled}
      onValueChange={(chosen) => onValueChange(getFlavorInfo(chosen).flavor)}
    >
      {getAllFlavorInfos().map(({ flavor, label }) => (
        <MenuRadioItem
          key={flavor}
          value={flavor}
          icon={getFlavorIcon(flavor)}
          onHighlight={() => loadEngine(flavor)}
        >
          {label}
        </MenuRadioItem>
      ))}
    </MenuRadioGroup>
  );
}

export interface FlavorMenuProps extends FlavorChoiceProps {
  /** The element that opens the menu. */
  trigger: ReactElement;
  side?: MenuPopupProps["side"];
  /** Takes the place of all of it while no flavour can be chosen. */
  disabledFallback?: ReactNode;
  /** Further entries. */
  children?: ReactNode;
}

/** Chooses a flavour, and leads to what is told about them. */
export function FlavorMenu({
  trigger,
  side,
  disabledFallback,
  children,
  ...choice
}: FlavorMenuProps) {
  if (choice.disabled && disabledFallback !== undefined) return disabledFallback;
  return (
    <Menu.Root>
      <Menu.Trigger render={trigger} />
      <MenuPopup align="start" side={side}>
        <FlavorRadioGroup {...choice} />
        <MenuSeparator />
        {hasRealHost(ENGINES_DOCS_URL) && (
          <MenuLinkItem absolute external icon={BookOpenText} to={ENGINES_DOCS_URL}>
            {t("Regex Flavor Guide")}
          </MenuLinkItem>
        )}
        {children}
      </MenuPopup>
    </Menu.Root>
  );
}
