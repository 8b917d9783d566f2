/*
 * Finds the entry's permalink in the location held by the fullscreen context, not through the
 * router's own hooks, and queries that entry. For an address that names no entry, skipToken keeps
 * a request from starting.
 */
import { skipToken } from "@reduxjs/toolkit/query";
import { matchPath } from "react-router";
import { useFullscreenContext } from "../../fullscreen/index.ts";
import { libraryApi } from "../../store/index.ts";

/** The entry that the layer shows, also while it closes. */
export function useLibraryEntry() {
  const { location } = useFullscreenContext();
  const permalinkFragment = matchPath("/library/:libraryId", location.pathname)?.params.libraryId;
  return libraryApi.useGetLibraryEntryQuery(
    permalinkFragment === undefined ? skipToken : { permalinkFragment },
  );
}
