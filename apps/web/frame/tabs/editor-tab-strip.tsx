/*
 * Adds renaming and deleting to a tab strip. The key of the tab being renamed is held here: the
 * shortcut or a request from the strip sets it, and the end of the dialog clears it. A deletion
 * first flushes pending state, then looks the tab up afresh, and either opens the question or
 * deletes at once. Both ways go through the same wrapped onDelete.
 */
import { AlertDialog } from "@base-ui/react/alert-dialog";
import { t } from "@sievelab/translations";
import { useLayoutEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { appEvents } from "../../page/index.ts";
import { passKeyboardOn, shortcuts, useShortcuts } from "../../shortcuts/index.ts";
import { useAppSelector } from "../../store/index.ts";
import { AlertDialogRoot } from "../../ui/index.ts";
import { RenameDialog } from "./rename-dialog.tsx";
import { type TabDeletion, TabDeletionQuestion } from "./tab-deletion-question.tsx";
import { TabStrip, type TabStripProps } from "./tab-strip.tsx";
import type { TabStripItem } from "./tab-strip-item.ts";

interface EditorTabStripProps
  extends Pick<
    TabStripProps,
    | "children"
    | "items"
    | "selectedKey"
    | "readOnly"
    | "onSelect"
    | "onReorder"
    | "actions"
    | "endActions"
    | "label"
    | "variant"
    | "className"
    | "panelClassName"
  > {
  canEdit?: boolean;
  deletion?: TabDeletion;
  /** Gets an empty name when the tab is to have its default one again. */
  onRenameTab?: (key: string, name: string) => void;
}

/** A tab strip within an editor, with the dialogs that rename and delete its tabs. */
export function EditorTabStrip({
  items,
  selectedKey,
  canEdit = false,
  readOnly = false,
  deletion: givenDeletion,
  onRenameTab,
  variant = "inline",
  ...strip
}: EditorTabStripProps) {
  const [renamedKey, setRenamedKey] = useState<string | null>(null);
  // Made once by the state's initializer, since requestDelete and the dialog root must share one
  // handle across renders.
  const [deletionHandle] = useState(() => AlertDialog.createHandle<TabStripItem>());
  const confirmTabDeletion = useAppSelector(({ settings }) => settings.confirmTabDeletion);

  const selected = items.find(({ key }) => key === selectedKey);
  // Only an explicit false forbids renaming; a tab that leaves canRename out can be renamed.
  const canRename = canEdit && !readOnly && selected !== undefined && selected.canRename !== false;
  useShortcuts(
    () => [
      {
        shortcut: shortcuts.renameTab,
        group: "tabs",
        description: t("Rename selected tab"),
        handler: () => setRenamedKey(selectedKey),
      },
    ],
    [selectedKey],
    { enabled: canRename },
  );

  const deletion = givenDeletion && {
    ...givenDeletion,
    onDelete(key: string) {
      passKeyboardOn();
      givenDeletion.onDelete(key);
    },
  };
  const latestItems = useRef(items);
  // Has no dependencies, so it runs after each commit of this component, and a render forced by
  // flushSync has updated the ref by the time that call returns.
  useLayoutEffect(() => {
    latestItems.current = items;
  });
  function requestDelete({ key }: TabStripItem) {
    // What was typed a moment ago is worth the question too.
    flushSync(() => appEvents.emit("flush:state"));
    // The item passed in dates from before the flush, and so does the items list this closure
    // sees; only the ref can show that requiresDeleteConfirmation has just become true. A tab no
    // longer found skips the question, and its key goes to onDelete.
    const item = latestItems.current.find((present) => present.key === key);
    if (confirmTabDeletion && item?.requiresDeleteConfirmation) {
      deletionHandle.openWithPayload(item);
    } else deletion?.onDelete(key);
  }

  return (
    <>
      <TabStrip
        {...strip}
        items={items}
        selectedKey={selectedKey}
        canEdit={canEdit}
        readOnly={readOnly}
        variant={variant}
        renameShortcut={shortcuts.renameTab}
        onRenameRequest={({ key }) => setRenamedKey(key)}
        // The last tab stays.
        onDeleteRequest={deletion && items.length > 1 ? requestDelete : undefined}
      />
      <RenameDialog
        item={items.find(({ key }) => key === renamedKey) ?? null}
        onRenameEnd={(key, name) => {
          if (name !== null) onRenameTab?.(key, name);
          // Clearing the key makes the dialog's item null, which closes it after a save as well as
          // after a cancel.
          setRenamedKey(null);
        }}
      />
      {deletion && (
        <AlertDialogRoot handle={deletionHandle}>
          {({ payload: item }) => item && <TabDeletionQuestion item={item} deletion={deletion} />}
        </AlertDialogRoot>
      )}
    </>
  );
}
