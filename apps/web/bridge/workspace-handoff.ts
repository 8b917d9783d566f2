import type { FileImportMetadata, TabRestoreState } from "@sievelab/schemas";
import { resolveEditorLocation } from "@sievelab/shared";
import { createLineEndingConverter, getDesktopRuntime } from "../page/index.ts";
import {
  buildWorkspaceState,
  createInitialViewState,
  DEFAULT_SETTINGS,
  type LoadedWorkspace,
  type RootState,
  type ViewState,
} from "../store/index.ts";

let fileImport: FileImportMetadata | null = null;
let isImporting = false;

/** Whether the tab was opened with a file that no editor has taken yet. */
export function hasDesktopFileImport(): boolean {
  return fileImport !== null;
}

/** Gives the file that the tab was opened with, once. */
export function takeDesktopFileImport(): FileImportMetadata | null {
  const taken = fileImport;
  fileImport = null;
  return taken;
}

/** The file is loaded, or the user does not want it. */
export function endDesktopFileImport(): void {
  isImporting = false;
}

/** Whether the shell must still remember the file for the tab's next page. */
export function isDesktopFileImporting(): boolean {
  return isImporting;
}

/**
 * Gives the state that the page of a tab continues with. The shell hands it out once: a page without
 * it must not start, or its empty workspace would take the place of the tab's draft.
 */
export async function takeDesktopWorkspace(): Promise<Partial<RootState>> {
  const handoff = await getDesktopRuntime().takeWorkspace();
  if (!handoff) throw new Error("The shell has no workspace for this page.");
  fileImport = handoff.fileImport;
  isImporting = fileImport !== null;
  const settings = {
    ...DEFAULT_SETTINGS,
    updatedAt: 0,
    isRestored: false,
    ...handoff.preferences,
  };
  return {
    settings,
    view: restoreView(handoff.tab),
    ...restoreWorkspace(handoff.tab, createLineEndingConverter(settings.lineEnding)),
  };
}

function restoreView(tab: TabRestoreState): ViewState {
  const view = createInitialViewState();
  const { leftSidebar, rightSidebar } = view;
  const { sectionOrder, visibleSections } = rightSidebar;
  const { detailsOrder = [], visibleDetails = visibleSections } = tab;
  // A section that the tab has never heard of stands at the end.
  const place = (name: string) => {
    const index = detailsOrder.indexOf(name);
    return index < 0 ? detailsOrder.length : index;
  };
  return {
    ...view,
    leftSidebar: {
      visible: tab.leftSidebarVisible ?? leftSidebar.visible,
      width: tab.leftSidebarWidth ?? leftSidebar.width,
    },
    rightSidebar: {
      ...rightSidebar,
      sectionOrder: sectionOrder.toSorted((a, b) => place(a) - place(b)),
      visibleSections: sectionOrder.filter((name) => visibleDetails.includes(name)),
      width: tab.rightSidebarWidth ?? null,
    },
  };
}

function restoreWorkspace(
  { workspace, destination, isDirty }: TabRestoreState,
  convertText: (text: string) => string,
): LoadedWorkspace | null {
  const place = workspace && resolveEditorLocation(location);
  if (!place) return null;
  // A draft still has the rights of the account that it was saved with.
  const isSignedIn = getDesktopRuntime().bootstrap.access.account !== null;
  const draft = { data: workspace, destination, isDirty, isSignedIn };
  return buildWorkspaceState(place, { kind: "draft", ...draft }, convertText);
}
