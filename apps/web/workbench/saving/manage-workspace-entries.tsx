/*
 * Builds the navigation entries that concern the open workspace as a whole. The permalink in the
 * store decides which ones appear: without a fragment the versions menu and the management menu
 * are left out, while saving and the library entries stay. The versions menu also needs a version.
 * The contents of the save menu are loaded late, apart from the navigation itself.
 */
import { Menu } from "@base-ui/react/menu";
import { t } from "@sievelab/translations";
import { FolderCog, Share2 } from "lucide-react";
import { WorkspaceMenu } from "../../frame/index.ts";
import { firstView, useDeleteCodeEntry } from "../../page/index.ts";
import { useAppSelector } from "../../store/index.ts";
import { createLateComponent, loadAfter, MenuPopup, NavButton } from "../../ui/index.ts";
import { LibraryEntries } from "./library-entries.tsx";
import { WorkspaceVersionsMenu } from "./workspace-versions-menu.tsx";

/**
 * The dynamic import is handed to `loadAfter` with `firstView`, so that the items do not compete
 * with what the page shows first.
 */
const SaveAndShareItems = createLateComponent(
  loadAfter(firstView, async () => (await import("./save-and-share-items.tsx")).SaveAndShareItems),
);

/** The entry of the navigation that leads to saving and to links. */
function SaveAndShareMenu() {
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
        <SaveAndShareItems />
      </MenuPopup>
    </Menu.Root>
  );
}

/** What can be done with the saved workspace, for whoever has any right to it. */
function ManageWorkspaceMenu({ permalinkFragment }: { permalinkFragment: string }) {
  const { permalinkDetails, userDetails, libraryDetails, persistedEditorMode } = useAppSelector(
    ({ workspace }) => workspace,
  );
  const signedIn = useAppSelector(({ user }) => user.signedIn);
  const deleteCode = useDeleteCodeEntry({ ...permalinkDetails, permalinkFragment });
  // Either right is enough: an account, or a delete code for this permalink. A visitor with
  // neither gets no entry instead of an empty menu.
  if (!signedIn && !deleteCode) return null;
  return (
    <WorkspaceMenu
      workspace={{
        ...permalinkDetails,
        ...userDetails,
        permalinkFragment,
        preferredEditorMode: persistedEditorMode,
        libraryTitle: libraryDetails.title,
      }}
      deleteCode={deleteCode}
      showFavorite
      align="start"
      side="right"
      trigger={
        <NavButton icon={<FolderCog />} submenu>
          {t("Manage Workspace")}
        </NavButton>
      }
    />
  );
}

/** The entries of the navigation about the workspace as a whole. */
export function ManageWorkspaceEntries() {
  const { fragment, version } = useAppSelector(({ workspace }) => workspace.permalinkDetails);
  // The key mounts the versions menu anew when another workspace is opened, so no local state is
  // carried over; a new version under the same fragment changes just the prop.
  return (
    <>
      {fragment !== null && version !== null && (
        <WorkspaceVersionsMenu key={fragment} permalinkFragment={fragment} version={version} />
      )}
      <SaveAndShareMenu />
      {fragment !== null && <ManageWorkspaceMenu permalinkFragment={fragment} />}
      <LibraryEntries />
    </>
  );
}
