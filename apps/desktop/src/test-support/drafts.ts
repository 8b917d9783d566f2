/*
 * Builds the contents and page reports that session tests feed to the store. Changes are spread
 * last and replace whole fields, so a test names just what matters to it.
 */
import {
  type DesktopDraftCheckpoint,
  type DesktopEditorContent,
  EMPTY_TEXTS,
  type RecoveryDetails,
} from "@sievelab/schemas";

/** The content of a small workspace. */
export function createContent(changes: Partial<DesktopEditorContent> = {}): DesktopEditorContent {
  return {
    ...EMPTY_TEXTS,
    regex: "a+",
    flags: "gm",
    delimiter: "/",
    flavor: "pcre2",
    testStrings: [{ key: "t1", name: null, value: "aa", disabled: false }],
    selectedTestStringKey: "t1",
    persistedEditorMode: "match",
    unitTests: [],
    pipeline: { initialInput: "", layers: [], selectedLayerKey: null },
    ...changes,
  };
}

/**
 * The server's side of a workspace, for one that was never saved there: the permalink has neither
 * fragment nor version.
 */
export const recoveryDetails: RecoveryDetails = {
  persistedEditorMode: "match",
  userDetails: { isOwner: false, isFavorite: false },
  libraryDetails: { title: null, description: null, author: null },
  permalink: {
    fragment: null,
    version: null,
    title: null,
    isPrivate: false,
    isLocked: false,
    isEditable: false,
    isLibraryEntry: false,
    permalinkDeleteCode: null,
    permalinkVersionDeleteCode: null,
    tags: [],
  },
};

/** What the page of a new tab reports after the user typed something. */
export function createDraft(changes: Partial<DesktopDraftCheckpoint> = {}): DesktopDraftCheckpoint {
  // A `workspace` among the changes replaces this one entirely, recovery details included; a test
  // that needs both has to join them itself.
  return {
    url: "svlb://editor/",
    pageId: "regex",
    workspaceId: "page:1",
    isDirty: true,
    destination: null,
    workspace: { ...createContent(), ...recoveryDetails },
    ...changes,
  };
}
