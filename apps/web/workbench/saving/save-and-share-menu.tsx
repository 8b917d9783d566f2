import { Menu } from "@base-ui/react/menu";
import { t } from "@sievelab/translations";
import { Share2 } from "lucide-react";
import { createLateComponent, usePageValue } from "../../page/index.ts";
import { MenuPopup, NavButton } from "../../ui/index.ts";

const lateItems = createLateComponent(
  async () => (await import("./save-and-share-items.tsx")).SaveAndShareItems,
);

/** The entry of the navigation that leads to saving and to links. */
export function SaveAndShareMenu() {
  const SaveAndShareItems = usePageValue(lateItems);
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
        {SaveAndShareItems && <SaveAndShareItems />}
      </MenuPopup>
    </Menu.Root>
  );
}
