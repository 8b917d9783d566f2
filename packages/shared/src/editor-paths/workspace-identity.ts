import { type EditorLocation, parseEditorPath } from "./editor-path.ts";

/** An editor location with the key that tells its workspace from every other. */
export interface LocatedEditor extends EditorLocation {
  identity: string;
}

/** Gives a query without "?" and without the parameters that only open a dialog. */
export function withoutDialogParams(search: string): string {
  const params = new URLSearchParams(search);
  params.delete("dialog");
  params.delete("returnTo");
  return params.toString();
}

/**
 * Gives the key of a workspace. All modes of one unsaved pattern share a key, and the order of
 * the parameters in its address does not matter.
 */
export function createWorkspaceIdentity({
  editorMode,
  permalink,
  search = "",
}: EditorLocation & { search?: string }): string {
  if (permalink) return `saved:${permalink.permalinkFragment}:${permalink.version}`;
  const params = new URLSearchParams(withoutDialogParams(search));
  params.sort();
  const kind = editorMode === "text-pipeline" ? "pipeline" : "regex";
  return `unsaved:${kind}:${params}`;
}

/** Reads a page's location; null when it is no editor's. */
export function resolveEditorLocation(location: {
  pathname: string;
  search: string;
}): LocatedEditor | null {
  const found = parseEditorPath(location.pathname);
  return (
    found && { ...found, identity: createWorkspaceIdentity({ ...found, search: location.search }) }
  );
}
