import type {
  LibraryDetails,
  PermalinkAccess,
  PermalinkDetails,
  SavedWorkspace,
  UserDetails,
  WorkspaceSaveDestination,
} from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import type { WorkspaceBaseline } from "./workspace-baseline.ts";

/** Which workspace the page shows, and how it stands with its saved copy. */
export interface WorkspaceState {
  /** The key of `createWorkspaceIdentity`; null while the page shows no workspace. */
  identity: string | null;
  /** The content as of the last load or save. */
  saveBaseline: WorkspaceBaseline | null;
  saveDestination: WorkspaceSaveDestination;
  editorMode: EditorMode;
  /** The mode that is stored with the saved workspace. */
  persistedEditorMode: EditorMode;
  libraryDetails: LibraryDetails;
  userDetails: UserDetails;
  permalinkDetails: PermalinkDetails;
}

/** The state of an unsaved workspace. */
export function createWorkspaceState(editorMode: EditorMode): WorkspaceState {
  return {
    identity: null,
    saveBaseline: null,
    saveDestination: null,
    editorMode,
    persistedEditorMode: editorMode,
    libraryDetails: { description: null, author: null, title: null },
    userDetails: { isOwner: false, isFavorite: false },
    permalinkDetails: {
      isLibraryEntry: false,
      isPrivate: false,
      isLocked: false,
      fragment: null,
      version: null,
      isEditable: false,
      permalinkDeleteCode: null,
      permalinkVersionDeleteCode: null,
      tags: [],
      title: null,
    },
  };
}

/** Writes what the user may do with the open permalink; without a record, nothing beyond reading. */
export function applyPermalinkAccess(state: WorkspaceState, access: PermalinkAccess = {}): void {
  const { userDetails, permalinkDetails } = state;
  userDetails.isOwner = access.isOwner ?? false;
  userDetails.isFavorite = access.isFavorite ?? false;
  Object.assign(permalinkDetails, {
    isEditable: access.isEditable ?? false,
    isPrivate: access.isPrivate ?? permalinkDetails.isPrivate,
    isLocked: access.isLocked ?? permalinkDetails.isLocked,
    permalinkDeleteCode: access.permalinkDeleteCode ?? null,
    permalinkVersionDeleteCode: access.permalinkVersionDeleteCode ?? null,
    title: access.title ?? null,
    tags: [...(access.tags ?? [])],
  } satisfies Partial<PermalinkDetails>);
}

/** Leaves what everybody may do with the open permalink, and takes the rest, delete codes too. */
export function withdrawAccountAccess(state: WorkspaceState): void {
  const { isEditable, isPrivate, isLocked, isLibraryEntry } = state.permalinkDetails;
  const isOpenToAll = !isPrivate && !isLocked && !isLibraryEntry;
  applyPermalinkAccess(state, { isEditable: isEditable && isOpenToAll });
}

/** What the library says of a saved workspace. */
export function readLibraryDetails(saved: SavedWorkspace): LibraryDetails {
  return {
    title: saved.libraryTitle ?? null,
    author: saved.libraryAuthor ?? null,
    description: saved.libraryDescription ?? null,
  };
}

/** The name that the workspace has in the user's account, else in the library. */
export function getWorkspaceTitle({
  permalinkDetails,
  libraryDetails,
}: Pick<WorkspaceState, "permalinkDetails" | "libraryDetails">): string | null {
  return permalinkDetails.title || libraryDetails.title || null;
}
