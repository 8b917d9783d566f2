import { Tabs } from "@base-ui/react/tabs";
import { arrayMove } from "@dnd-kit/sortable";
import { type ReactNode, useState } from "react";
import type { Shortcut } from "../../shortcuts/index.ts";
import { joinClasses, SortableList } from "../../ui/index.ts";
import { type GetTabMenuProps, Tab, TabLabel } from "./tab.tsx";
import { useStableCommands } from "./tab-commands.ts";
import styles from "./tab-strip.module.css";
import type { TabStripItem } from "./tab-strip-item.ts";
import { useDrawnTabs } from "./use-drawn-tabs.ts";
import { useTabScrolling } from "./use-tab-scrolling.ts";

export interface TabStripProps {
  /** The panel beneath the tabs, one for all of them. */
  children?: ReactNode;
  items: readonly TabStripItem[];
  selectedKey: string | null;
  onSelect: (key: string) => void;
  /** Hears of a click on the selected tab, in whose place another one may be about to come. */
  onSelectAgain?: (key: string) => void;
  canEdit: boolean;
  /** Leaves out the menus altogether. */
  readOnly?: boolean;
  /** Gets the keys of all tabs that are not pinned, in their new order. */
  onReorder?: (keys: string[]) => void;
  onDraggingChange?: (isDragging: boolean) => void;
  onRenameRequest?: (item: TabStripItem) => void;
  onDeleteRequest?: (item: TabStripItem) => void;
  /** Stands right after the tabs, and does not scroll with them. */
  actions?: ReactNode;
  /** Stands at the far end of the strip. */
  endActions?: ReactNode;
  getMenuProps?: GetTabMenuProps;
  /** `inline` within a panel, `header` in the window's header, `steps` where each leads to the next. */
  variant?: "inline" | "header" | "steps";
  /** Names the row of tabs. */
  label?: string;
  className?: string;
  panelClassName?: string;
  /** The keys that rename the selected tab; whoever owns that action binds them. */
  renameShortcut?: Shortcut;
}

/** Puts the pinned tabs back where they stand among the others. */
function withPinnedTabs(
  items: readonly TabStripItem[],
  movable: readonly TabStripItem[],
): TabStripItem[] {
  const rest = movable.values();
  return items.map((item) => (item.isPinned ? item : (rest.next().value ?? item)));
}

/** In rem, as in the style sheet. Where tabs are left out, all have this width. */
const LEAST_TAB_WIDTH = 2.25;

/** The tabs to draw, with the selected one wherever it is, and how many are left out between them. */
function leaveOutTabs(
  items: readonly TabStripItem[],
  { from, to }: { from: number; to: number },
  selectedIndex: number,
): (TabStripItem | number)[] {
  const parts: (TabStripItem | number)[] = [];
  let next = 0;
  for (const [index, item] of items.entries()) {
    if ((index < from || index >= to) && index !== selectedIndex) continue;
    if (index > next) parts.push(index - next);
    parts.push(item);
    next = index + 1;
  }
  if (next < items.length) parts.push(items.length - next);
  return parts;
}

/** A row of tabs over one panel. It scrolls sideways, and its tabs can be dragged into another order. */
export function TabStrip({
  children,
  items,
  selectedKey,
  onSelect,
  onSelectAgain,
  canEdit,
  readOnly = false,
  onReorder,
  onDraggingChange,
  onRenameRequest,
  onDeleteRequest,
  actions,
  endActions,
  getMenuProps,
  variant,
  label,
  className,
  panelClassName,
  renameShortcut,
}: TabStripProps) {
  const [isSorting, setIsSorting] = useState(false);
  const isEditable = canEdit && !readOnly;
  const canMove = isEditable && onReorder !== undefined;
  const movable = items.filter(({ isPinned }) => !isPinned);
  const commands = useStableCommands({
    selectAgain({ key }) {
      if (key === selectedKey) onSelectAgain?.(key);
    },
    rename: (item) => onRenameRequest?.(item),
    remove: (item) => onDeleteRequest?.(item),
    move(item, distance) {
      const keys = movable.map(({ key }) => key);
      const index = keys.indexOf(item.key);
      onReorder?.(arrayMove(keys, index, index + distance));
    },
  });
  const selectedIndex = items.findIndex(({ key }) => key === selectedKey);
  const tabCount = items.length;
  const row = useTabScrolling({ selectedKey, selectedIndex, tabCount, isSorting });
  const tabsInView = useDrawnTabs(row, tabCount);

  return (
    <Tabs.Root
      value={selectedKey}
      onValueChange={onSelect}
      className={joinClasses(styles.root, className)}
    >
      <div className={styles.strip} data-variant={variant}>
        <SortableList
          axis="horizontal"
          items={movable}
          onReorder={(reordered) => onReorder?.(reordered.map(({ key }) => key))}
          onDraggingChange={(isDragging) => {
            setIsSorting(isDragging);
            onDraggingChange?.(isDragging);
          }}
          renderOverlay={(item) => (
            <div className={styles.overlay}>
              <TabLabel item={item} />
            </div>
          )}
        >
          {(shown) => (
            <Tabs.List ref={row} className={styles.row} aria-label={label}>
              {leaveOutTabs(withPinnedTabs(items, shown), tabsInView, selectedIndex).map(
                (item, index) =>
                  typeof item === "number" ? (
                    <div
                      // biome-ignore lint/suspicious/noArrayIndexKey: it has no other identity
                      key={index}
                      className={styles.leftOut}
                      style={{ width: `${item * LEAST_TAB_WIDTH}rem` }}
                    />
                  ) : (
                    <Tab
                      key={item.key}
                      item={item}
                      isEditable={isEditable}
                      readOnly={readOnly}
                      isSorting={isSorting}
                      getMenuProps={getMenuProps}
                      renameShortcut={item.key === selectedKey ? renameShortcut : undefined}
                      commands={commands}
                      canRename={isEditable && item.canRename !== false}
                      canDelete={onDeleteRequest !== undefined}
                      canMoveLeft={canMove && item.key !== movable[0]?.key}
                      canMoveRight={canMove && item.key !== movable.at(-1)?.key}
                    />
                  ),
              )}
            </Tabs.List>
          )}
        </SortableList>
        {actions}
        {endActions && <div className={styles.end}>{endActions}</div>}
      </div>
      {children !== undefined && (
        <Tabs.Panel
          value={selectedKey}
          tabIndex={-1}
          className={joinClasses(styles.panel, panelClassName)}
        >
          {children}
        </Tabs.Panel>
      )}
    </Tabs.Root>
  );
}
