import {
  createEditorPath,
  EditorMode,
  type LocatedEditor,
  resolveEditorLocation,
} from "@sievelab/shared";
import { type LoaderFunctionArgs, redirect, type ShouldRevalidateFunctionArgs } from "react-router";
import { hasDesktopFileImport } from "../bridge/index.ts";
import {
  type AppStore,
  buildWorkspaceState,
  editorModeFromSearchParams,
  getRouterStore,
  selectDefaultEditorPath,
  workspaceEditorModeChanged,
  workspaceLoaded,
} from "../store/index.ts";

/**
 * Puts the workspace of an editor's address into the store, or sends the page to a better address.
 * The workspace that is there already stays: a restored draft would be lost otherwise.
 */
export function loadEditorRoute({ context, request }: LoaderFunctionArgs): Response | null {
  const store = getRouterStore(context);
  const url = new URL(request.url);
  const place = resolveEditorLocation(url);
  if (!place) throw new Response(null, { status: 404, statusText: "Not Found" });
  if (place.identity === store.getState().workspace.identity) {
    return showWorkspaceInMode(store, url, place);
  }
  // Saved workspaces are the backend's, which the pages cannot ask yet.
  if (place.permalink) throw new Response(null, { status: 503, statusText: "Service Unavailable" });
  return openNewWorkspace(store, url, place);
}

/** Whether the address names another workspace or mode; a change of the fragment alone does not. */
export function shouldRevalidateEditorRoute({
  currentUrl,
  nextUrl,
}: ShouldRevalidateFunctionArgs): boolean {
  return currentUrl.pathname !== nextUrl.pathname || currentUrl.search !== nextUrl.search;
}

function isPipelineMismatch(a: EditorMode, b: EditorMode): boolean {
  return (a === EditorMode.TEXT_PIPELINE) !== (b === EditorMode.TEXT_PIPELINE);
}

function showWorkspaceInMode(
  store: AppStore,
  { search }: URL,
  { editorMode, permalink }: LocatedEditor,
): Response | null {
  const { workspace } = store.getState();
  const { persistedEditorMode } = workspace;
  if (permalink && isPipelineMismatch(editorMode, persistedEditorMode)) {
    return redirect(
      createEditorPath({ ...permalink, editorMode: persistedEditorMode, search }),
      308,
    );
  }
  if (workspace.editorMode !== editorMode) store.dispatch(workspaceEditorModeChanged(editorMode));
  return null;
}

function openNewWorkspace(
  store: AppStore,
  { search, searchParams }: URL,
  place: LocatedEditor,
): Response | null {
  const state = store.getState();
  const { settings } = state;
  if (place.editorMode === EditorMode.MATCH) {
    const editorMode = editorModeFromSearchParams(searchParams);
    if (editorMode) return redirect(createEditorPath({ editorMode, search }), 308);
    // A file goes into a test string, which unit tests do not have.
    const staysForFile = settings.defaultFunction === "UNIT_TESTS" && hasDesktopFileImport();
    const path = selectDefaultEditorPath(state);
    if (path !== "/" && !staysForFile) return redirect(path + search, 302);
  }
  const source = { kind: "url", settings, searchParams } as const;
  store.dispatch(workspaceLoaded(buildWorkspaceState(place, source)));
  return null;
}
