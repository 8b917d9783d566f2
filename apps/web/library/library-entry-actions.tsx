/*
 * Gives an entry its toolbar: a favourite button, and for library moderators a menu to recommend
 * or delete the entry. Recommending runs a mutation at once and reports a failure with a toast.
 * Deleting only opens a dialog that is rendered elsewhere, through a shared handle that carries
 * the permalink and title as payload. That dialog has to be mounted with this handle for the menu
 * item to have an effect.
 */
import { AlertDialog } from "@base-ui/react/alert-dialog";
import { Menu } from "@base-ui/react/menu";
import type { LibraryEntry } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { BadgeCheck, ShieldEllipsis, Trash2 } from "lucide-react";
import { FavoriteToggleButton } from "../frame/index.ts";
import { showToast } from "../page/index.ts";
import { detailsApi, useAppSelector } from "../store/index.ts";
import { IconButton, MenuCheckboxItem, MenuItem, MenuPopup, MenuSeparator } from "../ui/index.ts";
import styles from "./library-page.module.css";

/** The question before an entry is deleted; the payload is the entry. */
export const deleteLibraryEntryDialogHandle =
  AlertDialog.createHandle<Pick<LibraryEntry, "permalinkFragment" | "title">>();

function ModerationMenu({ permalinkFragment, title, isStarred }: LibraryEntry) {
  // While a change is under way the checkbox is disabled, so a second choice cannot overtake the
  // first. Its tick comes from the entry's isStarred and not from a state of this menu.
  const [starEntry, { isLoading }] = detailsApi.useStarLibraryEntryMutation();

  async function recommend(isRecommended: boolean): Promise<void> {
    // The promise of an RTK Query mutation resolves with an error field instead of rejecting, so
    // the failure has to be read from the result; a catch block would not see it.
    const { error } = await starEntry({ permalinkFragment, body: { isStarred: isRecommended } });
    if (!error) return;
    console.warn("Unable to update library recommendation", error);
    const message = t(
      "Unable to update this recommendation. Please check your moderator access and try again.",
    );
    showToast(message, { type: "error" });
  }

  return (
    <Menu.Root>
      <Menu.Trigger
        render={
          <IconButton variant="ghost" icon={ShieldEllipsis} aria-label={t("Moderation actions")} />
        }
      />
      <MenuPopup align="end">
        <MenuCheckboxItem
          icon={BadgeCheck}
          checked={isStarred}
          disabled={isLoading}
          onCheckedChange={recommend}
        >
          {t("Recommended")}
        </MenuCheckboxItem>
        <MenuSeparator />
        <MenuItem
          icon={Trash2}
          variant="danger"
          onClick={() =>
            deleteLibraryEntryDialogHandle.openWithPayload({ permalinkFragment, title })
          }
        >
          {t("Delete Community Library Entry")}
        </MenuItem>
      </MenuPopup>
    </Menu.Root>
  );
}

/** What a user can do with an entry beside reading it and voting. */
export function LibraryEntryActions({ entry }: { entry: LibraryEntry }) {
  // Selects the one flag and not the whole user, so a change to another field of the user does not
  // redraw the toolbar of each row.
  const isModerator = useAppSelector(({ user }) => user.isLibraryModerator);
  return (
    <div role="toolbar" aria-label={t("Entry actions")} className={styles.actions}>
      <FavoriteToggleButton
        permalinkFragment={entry.permalinkFragment}
        isFavorite={entry.isFavorite}
        editorMode={entry.preferredEditorMode}
      />
      {isModerator && <ModerationMenu {...entry} />}
    </div>
  );
}
