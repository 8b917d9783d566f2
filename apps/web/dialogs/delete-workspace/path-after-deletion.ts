import type { WorkspaceVersion } from "@sievelab/schemas";
import { createEditorPath, parseEditorPath } from "@sievelab/shared";

/**
 * Where a page goes when what it shows was deleted: to the newest version that is left, else to a new
 * workspace of the same kind. Unsaved changes stay, as a new workspace in the same mode. Null when the
 * page shows something else. Without a version all of them were deleted.
 */
export function findPathAfterDeletion(
  pathname: string,
  { permalinkFragment, version }: { permalinkFragment: string; version: number | null },
  left: readonly WorkspaceVersion[] | null,
  isUnsaved: boolean,
): string | null {
  const place = parseEditorPath(pathname);
  if (place?.permalink?.permalinkFragment !== permalinkFragment) return null;
  if (version !== null && version !== place.permalink.version) return null;
  if (isUnsaved) return createEditorPath({ editorMode: place.editorMode });
  const next = left?.at(-1);
  if (next) {
    const { preferredEditorMode: editorMode } = next;
    return createEditorPath({ permalinkFragment, version: next.version, editorMode });
  }
  const isPipeline = place.editorMode === "text-pipeline";
  return isPipeline ? createEditorPath({ editorMode: place.editorMode }) : "/";
}
