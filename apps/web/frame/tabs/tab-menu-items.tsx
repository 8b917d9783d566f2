/*
 * Draws the entries of one tab's menu from what its item offers and what the strip allows. An
 * entry whose callback the item lacks is left out, while one that is merely forbidden stays and is
 * disabled. Find, loading and disabling call the item's own functions; renaming, moving and
 * deleting go through the strip's commands, which get the item as their argument.
 */
import { t } from "@sievelab/translations";
import {
  ArrowLeft,
  ArrowRight,
  CircleCheck,
  CircleDashed,
  FolderOpen,
  Pencil,
  Search,
  Trash2,
} from "lucide-react";
import { type Shortcut, ShortcutHint, shortcuts } from "../../shortcuts/index.ts";
import { MenuItem, MenuSeparator } from "../../ui/index.ts";
import type { TabCommands } from "./tab-commands.ts";
import type { TabStripItem } from "./tab-strip-item.ts";

/**
 * The strip works out these flags before it draws a tab. `canMoveLeft` is false for the first tab
 * that is not pinned and `canMoveRight` for the last. The strip's move command does not check the
 * range itself, so the disabled entries keep a step of -1 or 1 within the row.
 */
export interface TabMenuItemsProps {
  item: TabStripItem;
  commands: TabCommands;
  isEditable: boolean;
  canRename: boolean;
  canDelete: boolean;
  canMoveLeft: boolean;
  canMoveRight: boolean;
  /** The keys that rename this tab. */
  renameShortcut?: Shortcut;
}

/** The entries of a tab's menu, the same for its button and for a press of the other mouse button. */
export function TabMenuItems({
  item,
  commands,
  isEditable,
  canRename,
  canDelete,
  canMoveLeft,
  canMoveRight,
  renameShortcut,
}: TabMenuItemsProps) {
  const { onFind, onLoadFiles, onDisabledChange, menuItems, CloseMenuItems } = item;
  // The entry offers the opposite of this: a disabled tab passes false to `onDisabledChange`, and
  // a tab of any other status passes true.
  const isDisabled = item.status === "disabled";
  // A pinned tab gets neither the moves nor `CloseMenuItems`, so its menu can come down to
  // renaming alone.
  return (
    <>
      {isEditable && menuItems && (
        <>
          {menuItems}
          <MenuSeparator />
        </>
      )}
      {onFind && (
        <MenuItem
          icon={Search}
          endAdornment={<ShortcutHint shortcut={shortcuts.findInText} />}
          // The menu first gives the focus back.
          onClick={() => requestAnimationFrame(onFind)}
        >
          {t("Find…")}
        </MenuItem>
      )}
      {onLoadFiles && (
        <MenuItem icon={FolderOpen} disabled={!isEditable} onClick={onLoadFiles}>
          {t("Load files…")}
        </MenuItem>
      )}
      {(onFind || onLoadFiles) && <MenuSeparator />}
      <MenuItem
        icon={Pencil}
        disabled={!canRename}
        endAdornment={renameShortcut && <ShortcutHint shortcut={renameShortcut} />}
        onClick={() => commands.rename(item)}
      >
        {t("Rename")}
      </MenuItem>
      {onDisabledChange && (
        <MenuItem
          icon={isDisabled ? CircleCheck : CircleDashed}
          disabled={!isEditable}
          onClick={() => onDisabledChange(!isDisabled)}
        >
          {isDisabled ? t("Enable") : t("Disable")}
        </MenuItem>
      )}
      {!item.isPinned && (
        <>
          <MenuItem
            icon={ArrowLeft}
            disabled={!canMoveLeft}
            onClick={() => commands.move(item, -1)}
          >
            {t("Move left")}
          </MenuItem>
          <MenuItem
            icon={ArrowRight}
            disabled={!canMoveRight}
            onClick={() => commands.move(item, 1)}
          >
            {t("Move right")}
          </MenuItem>
          <MenuSeparator />
          {CloseMenuItems ? (
            <CloseMenuItems tabKey={item.key} />
          ) : (
            <MenuItem
              icon={Trash2}
              variant="danger"
              disabled={!canDelete}
              onClick={() => commands.remove(item)}
            >
              {t("Delete")}
            </MenuItem>
          )}
        </>
      )}
    </>
  );
}
