/*
 * Draws one tab of a strip: its sign and words, the button that opens its menu, and the same menu
 * on a right click. `Tab` is the outer element that takes part in dragging, and `TabBody` within
 * it holds everything else and is drawn again only when its props differ. What the user does goes
 * to the item's callbacks or the strip's commands; the tab keeps no state of its own.
 */
import { ContextMenu } from "@base-ui/react/context-menu";
import { Menu } from "@base-ui/react/menu";
import { Tabs } from "@base-ui/react/tabs";
import { useSortable } from "@dnd-kit/sortable";
import { t } from "@sievelab/translations";
import { EllipsisVertical } from "lucide-react";
import { type ComponentProps, type MouseEvent, memo, type Ref, useRef } from "react";
import { shallowEqual } from "../../store/index.ts";
import { ContextMenuPopup, IconButton, MenuPopup, Tooltip } from "../../ui/index.ts";
import { RunStatusIcon } from "./run-status-icon.tsx";
import { TabMenuItems, type TabMenuItemsProps } from "./tab-menu-items.tsx";
import styles from "./tab-strip.module.css";
import type { TabStripItem } from "./tab-strip-item.ts";

/** What a strip can be told about the menus of its tabs. */
export type TabMenuProps = Pick<
  ComponentProps<typeof ContextMenu.Root>,
  "actionsRef" | "onOpenChange" | "onOpenChangeComplete"
>;

/**
 * Asked once for each of a tab's two menus, since each has its own root and so its own
 * `actionsRef`. It runs while the tab is drawn and should be a stable function, as a new one draws
 * every tab again.
 */
export type GetTabMenuProps = (key: string, kind: "context" | "actions") => TabMenuProps;

/**
 * `readOnly` takes the menus away, whereas a strip that is merely not editable keeps them with
 * entries disabled. `isSorting` is true for all tabs while any one is dragged.
 */
export interface TabProps extends TabMenuItemsProps {
  readOnly: boolean;
  isSorting: boolean;
  getMenuProps?: GetTabMenuProps;
}

interface TabLabelProps {
  item: TabStripItem;
  /** For the words, which are cut when there is no room for them. */
  ref?: Ref<HTMLSpanElement>;
}

/** The sign and the words of a tab. */
export function TabLabel({ item: { icon, status, label, name }, ref }: TabLabelProps) {
  return (
    <>
      <RunStatusIcon status={status} icon={icon} />
      <span ref={ref} className={styles.label}>
        {label ?? name}
      </span>
    </>
  );
}

/**
 * The items may be new objects at each drawing of the strip, so the comparison at the end looks at
 * their fields one by one. It helps only while the callbacks, `commands` and `menuItems` stay the
 * same objects.
 */
const TabBody = memo(
  function TabBody({ readOnly, isSorting, getMenuProps, ...menu }: TabProps) {
    const { item, commands, canRename, canDelete } = menu;
    const { key, status, isPinned } = item;
    // Tooltip, accessible name and menu label use this, even where `label` puts other words in the
    // tab.
    const name = item.overflowTooltip ?? item.name;
    const words = useRef<HTMLSpanElement>(null);

    function handleMiddlePress(event: MouseEvent) {
      // This event also comes from the right button, which has number 2 and must be left to the
      // menu.
      if (event.button !== 1 || readOnly || isPinned || !canDelete) return;
      event.preventDefault();
      // The same command as the menu's entry, so a deletion that needs a question gets it here
      // too.
      commands.remove(item);
    }

    // The menu button lies within the element that listens for drags, so it stops its pointer
    // presses from getting there; otherwise a press on it could start a drag.
    return (
      <ContextMenu.Root disabled={readOnly} {...getMenuProps?.(key, "context")}>
        <ContextMenu.Trigger className={styles.body} onAuxClick={handleMiddlePress}>
          <Tooltip text={name} disabled={isSorting} onlyOnOverflow={words}>
            <Tabs.Tab
              value={key}
              className={styles.tab}
              aria-label={name}
              aria-busy={status === "running" || status === "navigating"}
              data-status={status}
              onClick={() => commands.selectAgain(item)}
              onDoubleClick={canRename ? () => commands.rename(item) : undefined}
            >
              <TabLabel ref={words} item={item} />
            </Tabs.Tab>
          </Tooltip>
          {!readOnly && (
            <Menu.Root {...getMenuProps?.(key, "actions")}>
              <Menu.Trigger
                render={
                  <IconButton
                    variant="ghost"
                    padding="none"
                    icon={EllipsisVertical}
                    tooltip={t("Tab actions")}
                    className={styles.actions}
                    onPointerDown={(event) => event.stopPropagation()}
                  />
                }
              />
              <MenuPopup align="end">
                <TabMenuItems {...menu} />
              </MenuPopup>
            </Menu.Root>
          )}
        </ContextMenu.Trigger>
        <ContextMenuPopup label={name}>
          <TabMenuItems {...menu} />
        </ContextMenuPopup>
      </ContextMenu.Root>
    );
  },
  ({ item, ...rest }, { item: nextItem, ...nextRest }) =>
    shallowEqual(item, nextItem) && shallowEqual(rest, nextRest),
);

/** A tab with its menus, which can be dragged to another place in the strip. */
export function Tab(props: TabProps) {
  const { item, isEditable, isSorting } = props;
  // A pinned tab stays put even in a strip that can be edited.
  const { setNodeRef, listeners, isDragging } = useSortable({
    id: item.key,
    disabled: !isEditable || item.isPinned,
  });
  // `|| undefined` leaves the attribute out instead of writing "false". No transform is set,
  // because the row itself draws the tabs in the order that the drag has reached.
  return (
    <div
      ref={setNodeRef}
      className={styles.place}
      data-dragging={isDragging || undefined}
      data-sorting={isSorting || undefined}
      {...listeners}
    >
      <TabBody {...props} />
    </div>
  );
}
