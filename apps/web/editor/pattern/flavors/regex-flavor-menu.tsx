/*
 * Connects the flavour menu to the regex editor's flavour in the store, and adds an entry that
 * names the default flavour and opens its setting. A choice that changes the flavour updates the
 * store, then goes out as an app event, a tracked event and the optional callback, in that order.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { Settings } from "lucide-react";
import { settingsDialogHandle } from "../../../connections/index.ts";
import { getFlavorInfo } from "../../../engines/index.ts";
import { appEvents, trackEvent } from "../../../page/index.ts";
import {
  getFlushedState,
  regexFlavorChanged,
  useAppSelector,
  useAppStore,
} from "../../../store/index.ts";
import { MenuItem, MenuSeparator, TranslatedText } from "../../../ui/index.ts";
import { type FlavorChoiceProps, FlavorMenu, type FlavorMenuProps } from "./flavor-menu.tsx";

interface RegexFlavorMenuProps extends Omit<FlavorMenuProps, keyof FlavorChoiceProps> {
  /** Hears of a choice after it has been made. */
  onValueChange?: FlavorChoiceProps["onValueChange"];
}

/** Chooses the flavour of the regex editor. */
export function RegexFlavorMenu({ onValueChange, ...rest }: RegexFlavorMenuProps) {
  const store = useAppStore();
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  const flavor = useAppSelector(({ regexEditor }) => regexEditor.flavor);
  // Only shown in the last entry; choosing a flavour in this menu leaves the default as it is.
  const defaultFlavor = useAppSelector(({ settings }) => settings.defaultFlavor);

  function handleChange(chosen: RegexFlavor) {
    // Compares with the flushed state, as the rendered flavour may be behind. Choosing "pcre2"
    // while it is already set ends here, so neither the events nor the callback fire.
    if (isEmbedded || getFlushedState(store).regexEditor.flavor === chosen) return;
    // Dispatched before the rest, so that whoever hears of the switch can read the new flavour
    // from the store.
    store.dispatch(regexFlavorChanged(chosen));
    appEvents.emit("regex:flavorSwitched");
    trackEvent("editor.flavor_changed", { flavor: chosen });
    onValueChange?.(chosen);
  }

  return (
    <FlavorMenu {...rest} value={flavor} onValueChange={handleChange} disabled={isEmbedded}>
      <MenuSeparator />
      <MenuItem
        icon={Settings}
        onClick={() => settingsDialogHandle.openWithPayload("defaultFlavor")}
      >
        <TranslatedText
          text="Default Flavor: {1}"
          ph1={<strong>{getFlavorInfo(defaultFlavor).label}</strong>}
        />
      </MenuItem>
    </FlavorMenu>
  );
}
