/*
 * Loads one library entry before its route is entered, and describes the layer that shows it. The
 * loader fills the API cache of the store found in the router context; the title, the button and
 * the view then read the entry through useLibraryEntry instead of taking loader data. The route's
 * own component draws nothing, since the visible parts hang on the handle.
 */
import { createEditorPath } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import type { LoaderFunctionArgs } from "react-router";
import { trackEvent } from "../../page/index.ts";
import { getErrorStatus, getRouterStore, libraryApi, type RouteHandle } from "../../store/index.ts";
import { LinkButton, pageIcons } from "../../ui/index.ts";
import styles from "./library-entry-layer.module.css";
import { LibraryEntryView } from "./library-entry-view.tsx";
import { useLibraryEntry } from "./use-library-entry.ts";

/** Starts the entry's request. An entry that is not there is a page that is not there. */
export async function loader({ context, params }: LoaderFunctionArgs): Promise<null> {
  const { libraryId: permalinkFragment = "" } = params;
  const { getLibraryEntry } = libraryApi.endpoints;
  // The argument has the same shape as the one in useLibraryEntry, so both meet in one cache
  // entry. No subscription is left behind that the loader would have to release.
  const request = getLibraryEntry.initiate({ permalinkFragment }, { subscribe: false });
  const { error } = await getRouterStore(context).dispatch(request);
  // Another failure, such as a 503, lets the navigation finish, and the view then reports it from
  // the state of the query.
  if (error && [400, 404].includes(getErrorStatus(error))) {
    throw new Response(null, { status: 404, statusText: "Not Found" });
  }
  return null;
}

/** The entry lies in a layer over the list, which stays as it is. */
export const handle: RouteHandle = {
  fullscreen: {
    title: <LibraryEntryTitle />,
    headerActions: <OpenWorkspaceButton />,
    className: styles.layer,
    preserveLocation: true,
    getElement: () => <LibraryEntryView />,
  },
};

export function Component() {
  return null;
}

function LibraryEntryTitle() {
  // An empty title would be kept by ??; the general one stands in only while there is no entry.
  return useLibraryEntry().currentData?.title ?? t("Community Library Entry");
}

/** Opens the published workspace in the editor. */
function OpenWorkspaceButton() {
  const { currentData: entry } = useLibraryEntry();
  if (!entry) return null;
  const { permalinkFragment, version, preferredEditorMode: editorMode } = entry;
  return (
    <LinkButton
      variant="ghost"
      icon={pageIcons[editorMode]}
      text={t("Open Workspace")}
      to={createEditorPath({ permalinkFragment, version, editorMode })}
      onClick={() => trackEvent("library.workspace_opened")}
    />
  );
}
