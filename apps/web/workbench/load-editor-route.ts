/*
 * Decides what a visit to an editor address does: keep the open workspace, load another into the
 * store, or answer with a better address. The identity of the address is compared with the one in
 * the store first, and only a different one leads to a new, a latest or a saved workspace. Null
 * lets the page open, redirects are returned and failures are thrown as responses. Both ways of
 * loading end in workspaceLoaded with a state from buildWorkspaceState.
 */
import { isNewerContent } from "@sievelab/schemas";
import {
  createEditorPath,
  type EditorMode,
  type LocatedEditor,
  resolveEditorLocation,
} from "@sievelab/shared";
import { type LoaderFunctionArgs, redirect, type ShouldRevalidateFunctionArgs } from "react-router";
import { hasDesktopFileImport } from "../bridge/index.ts";
import { createLineEndingConverter } from "../page/index.ts";
import {
  type AppStore,
  buildWorkspaceState,
  editorModeFromSearchParams,
  getErrorStatus,
  getRouterStore,
  selectDefaultEditorPath,
  workspaceApi,
  workspaceEditorModeChanged,
  workspaceLoaded,
} from "../store/index.ts";

/**
 * Puts the workspace of an editor's address into the store, or sends the page to a better address.
 * The workspace that is there already stays: a restored draft would be lost otherwise.
 */
export function loadEditorRoute({
  context,
  request,
}: LoaderFunctionArgs): Response | null | Promise<Response | null> {
  const store = getRouterStore(context);
  const url = new URL(request.url);
  const place = resolveEditorLocation(url);
  if (!place) throw new Response(null, { status: 404, statusText: "Not Found" });
  if (place.identity === store.getState().workspace.identity) {
    return showWorkspaceInMode(store, url, place);
  }
  if (!place.permalink) return openNewWorkspace(store, url, place);
  const { permalinkFragment, version } = place.permalink;
  // "latest" is not opened under its own address. It is turned into a numbered version first, and
  // the loader then runs again for that.
  return version === "latest"
    ? redirectToLatestVersion(store, url, { permalinkFragment, editorMode: place.editorMode })
    : openSavedWorkspace(store, request, { ...place, permalinkFragment, version });
}

/** Whether the address names another workspace or mode; a change of the fragment alone does not. */
export function shouldRevalidateEditorRoute({
  currentUrl,
  nextUrl,
}: ShouldRevalidateFunctionArgs): boolean {
  return currentUrl.pathname !== nextUrl.pathname || currentUrl.search !== nextUrl.search;
}

function isPipelineMismatch(a: EditorMode, b: EditorMode): boolean {
  // True when exactly one of the two is the pipeline: "match" with "extraction" gives false,
  // "match" with "text-pipeline" gives true.
  return (a === "text-pipeline") !== (b === "text-pipeline");
}

/** A workspace opens in the mode it was saved in, unless the address asks for another that fits. */
function getFittingMode(requested: EditorMode, preferred: EditorMode): EditorMode {
  // "match" counts as no particular wish, so a workspace saved as "extraction" opens as that. A
  // request for "unit-tests" is kept for it, but "substitution" for a saved pipeline becomes
  // "text-pipeline".
  const isOpen = requested === "match" || isPipelineMismatch(requested, preferred);
  return isOpen ? preferred : requested;
}

async function redirectToLatestVersion(
  { dispatch }: AppStore,
  { search }: URL,
  { permalinkFragment, editorMode }: { permalinkFragment: string; editorMode: EditorMode },
): Promise<Response> {
  const { getWorkspaceVersions } = workspaceApi.endpoints;
  // A cached list could lack a version saved since, hence the forced request. No component is
  // there to end a subscription, so none is started.
  const options = { subscribe: false, forceRefetch: true };
  const { data, error } = await dispatch(
    getWorkspaceVersions.initiate({ permalinkFragment }, options),
  );
  // Takes the last item as the newest, which relies on the list being in ascending order. A failed
  // request and an empty list both leave this undefined.
  const newest = data?.versions.at(-1);
  if (!newest) throw createFailure(error);
  const { version, preferredEditorMode } = newest;
  const mode = getFittingMode(editorMode, preferredEditorMode);
  // Temporary, because the next saved version changes the target; the redirects to a fixed version
  // use 308.
  return redirect(createEditorPath({ permalinkFragment, version, editorMode: mode, search }), 302);
}

async function openSavedWorkspace(
  { dispatch, getState }: AppStore,
  { signal, url }: Request,
  place: LocatedEditor & { permalinkFragment: string; version: number },
): Promise<Response | null> {
  const { permalinkFragment, version, editorMode } = place;
  const request = workspaceApi.endpoints.getWorkspace.initiate(
    { permalinkFragment, version },
    { subscribe: false },
  );
  const { data, error } = await dispatch(request);
  // The visitor has gone elsewhere in the meantime, and a late answer must not replace the
  // workspace that is open by then.
  if (signal.aborted) return null;
  if (!data) throw createFailure(error);
  if (isNewerContent(data)) throw new Response(null, { status: 426 });
  const mode = getFittingMode(editorMode, data.preferredEditorMode);
  // The store is left alone here, since the new address loads the workspace on its own pass. That
  // pass asks for the fitting mode already, so it does not redirect again.
  if (mode !== editorMode) {
    const { search } = new URL(url);
    return redirect(
      createEditorPath({ permalinkFragment, version, editorMode: mode, search }),
      308,
    );
  }
  // Read after the request, so settings changed during the wait still count.
  const { defaultFlavor: fallbackFlavor, lineEnding } = getState().settings;
  const source = { kind: "saved", data, fallbackFlavor } as const;
  const convertText = createLineEndingConverter(lineEnding);
  dispatch(workspaceLoaded(buildWorkspaceState(place, source, convertText)));
  return null;
}

const createFailure = (error: unknown) => new Response(null, { status: getErrorStatus(error) });

function showWorkspaceInMode(
  store: AppStore,
  { search }: URL,
  { editorMode, permalink }: LocatedEditor,
): Response | null {
  const { workspace } = store.getState();
  const { persistedEditorMode } = workspace;
  // Compares with the saved mode, not the one on display. Moving between regex modes needs no
  // other path prefix and goes on below, while a mismatch with the pipeline goes to the right
  // address.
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
  // Only the plain match address gives way to a mode from the query or to the user's default. Any
  // other mode was asked for by the path.
  if (place.editorMode === "match") {
    const editorMode = editorModeFromSearchParams(searchParams);
    if (editorMode) return redirect(createEditorPath({ editorMode, search }), 308);
    // A file goes into a test string, which unit tests do not have.
    const staysForFile = settings.defaultFunction === "UNIT_TESTS" && hasDesktopFileImport();
    const path = selectDefaultEditorPath(state);
    // Without the check for "/" the default page would redirect to itself forever. The redirect is
    // temporary because the default follows the settings.
    if (path !== "/" && !staysForFile) return redirect(path + search, 302);
  }
  const source = { kind: "url", settings, searchParams } as const;
  const convertText = createLineEndingConverter(settings.lineEnding);
  store.dispatch(workspaceLoaded(buildWorkspaceState(place, source, convertText)));
  return null;
}
