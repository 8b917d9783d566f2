/*
 * Shows the current flavour as a button that opens the flavour menu to its right; the icon and the
 * label both follow the flavour in the store.
 */
import { getFlavorIcon, RegexFlavorMenu } from "../editor/pattern/index.ts";
import { getFlavorInfo } from "../engines/index.ts";
import { usePanelLayout } from "../frame/index.ts";
import { useAppSelector } from "../store/index.ts";
import { NavButton, TranslatedText } from "../ui/index.ts";

/** The entry of the navigation that names the pattern's flavour and changes it. */
export function FlavorEntry() {
  const flavor = useAppSelector(({ regexEditor }) => regexEditor.flavor);
  // Picking a flavour also closes the left drawer, so the choice does not leave it open over the
  // page.
  const { left } = usePanelLayout();
  const Icon = getFlavorIcon(flavor);
  return (
    <RegexFlavorMenu
      side="right"
      onValueChange={left.closeDrawer}
      trigger={
        <NavButton submenu icon={<Icon />}>
          <TranslatedText text="Flavor: {1}" ph1={<strong>{getFlavorInfo(flavor).label}</strong>} />
        </NavButton>
      }
    />
  );
}
