import { createEditorPath } from "@sievelab/shared";
import { hasEditorContent, type RootState } from "../../store/index.ts";

/** Whether there is anything that the server could keep. */
export function selectCanSave({
  workspace,
  textPipeline,
  regexEditor,
  unitTests,
}: RootState): boolean {
  return workspace.editorMode === "text-pipeline"
    ? textPipeline.layers.length > 0
    : hasEditorContent(regexEditor, unitTests.tests);
}

/**
 * Whether a save may add a version to the open permalink. A moderator has that right for every entry of
 * the library, but who works with another's entry wants a copy.
 */
export function selectCanEditPermalink({ workspace }: RootState): boolean {
  const { fragment, isEditable, isLibraryEntry } = workspace.permalinkDetails;
  return fragment !== null && isEditable && (!isLibraryEntry || workspace.userDetails.isOwner);
}

/** The path of the workspace on the server, in its present mode; null while it is not saved there. */
export function selectSavedPath({ workspace }: RootState): string | null {
  const { editorMode, permalinkDetails, saveDestination } = workspace;
  const { fragment: permalinkFragment, version } = permalinkDetails;
  if (saveDestination !== "cloud" || permalinkFragment === null || version === null) return null;
  return createEditorPath({ permalinkFragment, version, editorMode });
}
