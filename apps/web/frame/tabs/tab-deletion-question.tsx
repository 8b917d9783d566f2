/*
 * Asks whether a tab may be deleted, with a checkbox that turns such questions off. Confirming
 * hands the tab's key to the given onDelete, while the checkbox reads and writes the setting in
 * the store.
 */
import { t } from "@sievelab/translations";
import { settingsUpdated, useAppDispatch, useAppSelector } from "../../store/index.ts";
import { Checkbox, PortalConfirmDialogPopup } from "../../ui/index.ts";
import type { TabStripItem } from "./tab-strip-item.ts";

/** How tabs are deleted, and what the user is asked before. */
export interface TabDeletion {
  /** On the button that deletes. */
  confirmText: string;
  description: string;
  onDelete: (key: string) => void;
}

interface TabDeletionQuestionProps {
  item: TabStripItem;
  deletion: TabDeletion;
}

export function TabDeletionQuestion({ item, deletion }: TabDeletionQuestionProps) {
  const dispatch = useAppDispatch();
  const confirmTabDeletion = useAppSelector(({ settings }) => settings.confirmTabDeletion);
  return (
    <PortalConfirmDialogPopup
      title={t("Delete {1}?", item.name)}
      confirmText={deletion.confirmText}
      isDanger
      closeOnConfirm
      onConfirmClick={() => deletion.onDelete(item.key)}
    >
      {deletion.description}
      <Checkbox
        checked={!confirmTabDeletion}
        onCheckedChange={(isChecked) => {
          // Stored inverted, as the box says not to ask: ticking it sets confirmTabDeletion to
          // false. The tick itself dispatches, so the choice stays even when the deletion is then
          // cancelled.
          dispatch(settingsUpdated({ confirmTabDeletion: !isChecked }));
        }}
      >
        {t("Don't ask again")}
      </Checkbox>
    </PortalConfirmDialogPopup>
  );
}
