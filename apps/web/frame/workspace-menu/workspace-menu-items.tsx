/*
 * Builds the entries of a saved workspace's menu, showing each only to those who can use it. Most
 * depend on being signed in, the owner's switches also on a server with other users, while
 * deleting needs nothing but a delete code at hand. The switches send a mutation and leave the
 * outcome to reportChange; the remaining entries open dialogs through shared handles and pass
 * along what these need. No checkbox keeps a state of its own: each follows the workspace prop, so
 * the caller has to pass fresh data after a change.
 */
import { createEditorPath, type EditorMode } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { EyeOff, Heart, Lock, LockOpen, Settings, Tag, Trash2 } from "lucide-react";
import {
  deleteWorkspaceDialogHandle,
  personalDetailsDialogHandle,
  settingsDialogHandle,
} from "../../connections/index.ts";
import { type DeleteCodeEntry, isUpstreamLocal, trackEvent } from "../../page/index.ts";
import { detailsApi, useAppDispatch, useAppSelector } from "../../store/index.ts";
import { MenuCheckboxItem, MenuItem, MenuSeparator } from "../../ui/index.ts";
import { reportChange, type SwitchNews } from "./report-change.tsx";
import { useFavoriteToggle } from "./use-favorite-toggle.ts";

/** A saved workspace as the user's lists and the editor both know it. */
export interface WorkspaceMenuTarget {
  permalinkFragment: string;
  preferredEditorMode: EditorMode;
  /**
   * The personal title. Null or nothing but spaces counts as none when the entry for editing it is
   * worded.
   */
  title: string | null;
  libraryTitle: string | null;
  tags: string[];
  isOwner: boolean;
  isFavorite: boolean;
  isPrivate: boolean;
  isLocked: boolean;
  isLibraryEntry: boolean;
  /** Its pattern, in a list of several. */
  regex?: string | null;
}

/**
 * The value that was asked for picks the text: a press that makes isPrivate true announces "on",
 * unless the request fails.
 */
const PRIVACY: SwitchNews = {
  on: ["Workspace is now private", "Only you can view workspace {1}."],
  off: ["Workspace is now public", "Others can now view workspace {1}."],
  failed: "Unable to change privacy status",
};

const READ_ONLY: SwitchNews = {
  on: ["Read-only mode enabled", "Others can no longer edit workspace {1}."],
  off: ["Read-only mode disabled", "Others can now edit workspace {1}."],
  failed: "Unable to change read-only mode",
};

/** The owner decides who else sees and changes a workspace; the library's are open to all. */
function OwnerItems({ workspace, path }: { workspace: WorkspaceMenuTarget; path: string }) {
  const dispatch = useAppDispatch();
  const { permalinkFragment, isPrivate, isLocked } = workspace;
  const { privateWorkspace, lockWorkspace } = detailsApi.endpoints;
  return (
    <>
      <MenuCheckboxItem
        icon={EyeOff}
        checked={isPrivate}
        onCheckedChange={(isOn) => {
          // Tracked before the answer is known, so requests that fail are counted too.
          trackEvent("workspace.privacy_requested", { private: isOn });
          // The body names the wanted state instead of asking for a flip, so sending it twice asks
          // for the same thing.
          const change = { permalinkFragment, body: { isPrivate: isOn } };
          // Nothing here waits for the answer. A mutation that fails still resolves, with its
          // error in the result, and reportChange turns that into an error notice.
          void reportChange(path, dispatch(privateWorkspace.initiate(change)), PRIVACY, isOn);
        }}
      >
        {t("Private workspace")}
      </MenuCheckboxItem>
      <MenuCheckboxItem
        icon={isLocked ? Lock : LockOpen}
        checked={isLocked}
        onCheckedChange={(isOn) => {
          trackEvent("workspace.lock_requested", { locked: isOn });
          const change = { permalinkFragment, body: { isLocked: isOn } };
          void reportChange(path, dispatch(lockWorkspace.initiate(change)), READ_ONLY, isOn);
        }}
      >
        {t("Read-only editor")}
      </MenuCheckboxItem>
    </>
  );
}

function getDeleteLabel({ deleteCode }: DeleteCodeEntry, isLibraryEntry: boolean): string {
  // Null means there is no code for the workspace as a whole, only for single versions. This is
  // tested first, so a library entry with { deleteCode: null, versions: [...] } also reads "Delete
  // Version".
  if (deleteCode === null) return t("Delete Version");
  return isLibraryEntry ? t("Delete Community Library Entry") : t("Delete Workspace");
}

export interface WorkspaceMenuItemsProps {
  workspace: WorkspaceMenuTarget;
  /** What deletes it, as far as this computer or the account knows. */
  deleteCode: DeleteCodeEntry | null;
  /** Left out where a button for it stands beside the menu. */
  showFavorite?: boolean;
}

/** What can be done with a saved workspace beside editing it. */
export function WorkspaceMenuItems({
  workspace,
  deleteCode,
  showFavorite = false,
}: WorkspaceMenuItemsProps) {
  const signedIn = useAppSelector(({ user }) => user.signedIn);
  // The server inside this program has no other users whom anything could be allowed.
  const hasOthers = signedIn && !isUpstreamLocal();
  const { permalinkFragment, preferredEditorMode: editorMode, isLibraryEntry } = workspace;
  const { title, libraryTitle, tags, regex = null } = workspace;
  // Serves as the link in the notices of the favourite entry and of both owner switches.
  const path = createEditorPath({ permalinkFragment, version: "latest", editorMode });
  // Called even when showFavorite is false, because hooks have to run in the same order on every
  // render.
  const toggleFavorite = useFavoriteToggle(permalinkFragment, workspace.isFavorite, path);
  return (
    <>
      {signedIn && showFavorite && (
        <MenuCheckboxItem
          icon={Heart}
          checked={workspace.isFavorite}
          onCheckedChange={toggleFavorite}
        >
          {t("Favorite workspace")}
        </MenuCheckboxItem>
      )}
      {signedIn && (
        <MenuItem
          icon={Tag}
          onClick={() =>
            personalDetailsDialogHandle.openWithPayload({
              permalinkFragment,
              title,
              libraryTitle,
              tags,
            })
          }
        >
          {title?.trim() || tags.length
            ? t("Edit personal title and tags")
            : t("Add personal title and tags")}
        </MenuItem>
      )}
      {hasOthers && workspace.isOwner && !isLibraryEntry && (
        <OwnerItems workspace={workspace} path={path} />
      )}
      {deleteCode && (
        <MenuItem
          icon={Trash2}
          variant="danger"
          onClick={() => {
            // An empty title falls through just as null does. With title null and libraryTitle
            // "Dates" the dialog names "Dates"; with neither, it says that the workspace is
            // untitled.
            const name = title || libraryTitle || t("Untitled workspace");
            deleteWorkspaceDialogHandle.openWithPayload({ ...deleteCode, name, regex });
          }}
        >
          {getDeleteLabel(deleteCode, isLibraryEntry)}
        </MenuItem>
      )}
      {hasOthers && (
        <>
          <MenuSeparator />
          <MenuItem
            icon={Settings}
            onClick={() => settingsDialogHandle.openWithPayload("saveMode")}
          >
            {t("Change save mode")}
          </MenuItem>
        </>
      )}
    </>
  );
}
