import { Menu } from "@base-ui/react/menu";
import type { ReactElement } from "react";
import { createLateComponent, usePageValue } from "../../page/index.ts";
import { MenuPopup, type MenuPopupProps } from "../../ui/index.ts";
import type { WorkspaceMenuItemsProps } from "./workspace-menu-items.tsx";

const lateItems = createLateComponent(
  async () => (await import("./workspace-menu-items.tsx")).WorkspaceMenuItems,
);

interface WorkspaceMenuProps
  extends WorkspaceMenuItemsProps,
    Pick<MenuPopupProps, "align" | "side"> {
  trigger: ReactElement;
}

/** The menu of a saved workspace. */
export function WorkspaceMenu({ trigger, align = "end", side, ...items }: WorkspaceMenuProps) {
  const WorkspaceMenuItems = usePageValue(lateItems);
  return (
    <Menu.Root>
      <Menu.Trigger render={trigger} />
      <MenuPopup align={align} side={side}>
        {WorkspaceMenuItems && <WorkspaceMenuItems {...items} />}
      </MenuPopup>
    </Menu.Root>
  );
}
