/*
 * Joins a trigger to a popup whose entries are loaded as a component of their own. Everything but
 * the trigger and the popup's placement is passed on to those entries.
 */
import { Menu } from "@base-ui/react/menu";
import type { ReactElement } from "react";
import { firstView } from "../../page/index.ts";
import { createLateComponent, loadAfter, MenuPopup, type MenuPopupProps } from "../../ui/index.ts";
import type { WorkspaceMenuItemsProps } from "./workspace-menu-items.tsx";

/**
 * Only types are imported from that module above; a normal import of a value would pull its code
 * in with this one.
 */
const WorkspaceMenuItems = createLateComponent(
  loadAfter(firstView, async () => (await import("./workspace-menu-items.tsx")).WorkspaceMenuItems),
);

interface WorkspaceMenuProps
  extends WorkspaceMenuItemsProps,
    Pick<MenuPopupProps, "align" | "side"> {
  trigger: ReactElement;
}

/** The menu of a saved workspace. */
export function WorkspaceMenu({ trigger, align = "end", side, ...items }: WorkspaceMenuProps) {
  return (
    <Menu.Root>
      <Menu.Trigger render={trigger} />
      <MenuPopup align={align} side={side}>
        <WorkspaceMenuItems {...items} />
      </MenuPopup>
    </Menu.Root>
  );
}
