/*
 * Draws the workspace menu behind a "Manage" button, with every request answered on the spot. The
 * caller's changes are laid over a sample workspace, and signedIn goes into the user part of the
 * store.
 */
import type { DeleteCodeEntry } from "../../page/index.ts";
import { SIGNED_OUT_USER } from "../../store/index.ts";
import { Button } from "../../ui/index.ts";
import { drawPage } from "../page-around.fixture.tsx";
import { WorkspaceMenu } from "./workspace-menu.tsx";
import type { WorkspaceMenuTarget } from "./workspace-menu-items.tsx";

const saved: WorkspaceMenuTarget = {
  permalinkFragment: "aB3dE9",
  preferredEditorMode: "match",
  title: null,
  libraryTitle: null,
  tags: [],
  isOwner: true,
  isFavorite: false,
  isPrivate: false,
  isLocked: true,
  isLibraryEntry: false,
};

export interface MenuPage {
  workspace?: Partial<WorkspaceMenuTarget>;
  deleteCode?: DeleteCodeEntry | null;
  signedIn: boolean;
  upstream?: string;
}

/** Shows the menu of a workspace, with what the backend answers to every request. */
export function openMenuPage(
  { workspace, deleteCode = null, signedIn, upstream = "https://example.org" }: MenuPage,
  status = 200,
) {
  // Both globals are replaced before anything is drawn, so the first render already meets them.
  Object.assign(window, { desktopRuntime: { bootstrap: { upstream } } });
  // The status alone decides the outcome: 200 leads to the success notice, 500 to the error
  // notice.
  window.fetch = async () => Response.json(null, { status });
  return drawPage({
    element: (
      <WorkspaceMenu
        workspace={{ ...saved, ...workspace }}
        deleteCode={deleteCode}
        trigger={<Button text="Manage" />}
        showFavorite
      />
    ),
    change: () => ({ user: { ...SIGNED_OUT_USER, signedIn } }),
  });
}
