import { createEditorPath, type EditorMode } from "@sievelab/shared";
import { useCallback } from "react";
import { useLocation } from "react-router";
import { useAppSelector } from "../store-hooks.ts";

/** Gives the path of the open workspace in another mode. An unsaved one keeps its query, and so stays. */
export function useEditorModePath(): (editorMode: EditorMode) => string {
  const { fragment, version } = useAppSelector(({ workspace }) => workspace.permalinkDetails);
  const { search } = useLocation();
  return useCallback(
    (editorMode) =>
      fragment === null
        ? createEditorPath({ editorMode, search })
        : createEditorPath({ permalinkFragment: fragment, version, editorMode }),
    [fragment, version, search],
  );
}
