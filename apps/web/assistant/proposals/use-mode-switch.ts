import type { EditorMode } from "@sievelab/shared";
import { useNavigate } from "react-router";
import { useAppStore, useEditorModePath } from "../../store/index.ts";

/** Gives a function that shows the open workspace in a mode, unless it does already. */
export function useModeSwitch(): (mode: EditorMode) => void {
  const store = useAppStore();
  const navigate = useNavigate();
  const getModePath = useEditorModePath();
  return (mode) => {
    if (mode !== store.getState().workspace.editorMode) navigate(getModePath(mode));
  };
}
