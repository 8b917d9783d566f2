/*
 * Shows the navigation button for saving and sharing, and opens the menu beside it. The items come
 * from a dynamic import that is held back by `fetchAfter`.
 */
import { Menu } from "@base-ui/react/menu";
import { t } from "@sievelab/translations";
import { Share2 } from "lucide-react";
import { firstView } from "../../page/index.ts";
import { createLateComponent, MenuPopup, NavButton } from "../../ui/index.ts";

/**
 * Kept at module level so that the component has one identity across renders.
 */
const SaveAndShareItems = createLateComponent(
  async () => (await import("./save-and-share-items.tsx")).SaveAndShareItems,
  { fetchAfter: firstView },
);

/** The entry of the navigation that leads to saving and to links. */
export function SaveAndShareMenu() {
  return (
    <Menu.Root>
      <Menu.Trigger
        render={
          <NavButton icon={<Share2 />} submenu>
            {t("Save & Share")}
          </NavButton>
        }
      />
      <MenuPopup side="right" align="start">
        <SaveAndShareItems />
      </MenuPopup>
    </Menu.Root>
  );
}
