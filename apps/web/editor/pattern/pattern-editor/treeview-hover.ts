import { type EditorView, ViewPlugin } from "@codemirror/view";
import { type AppEventListener, appEvents } from "../../../page/index.ts";
import { getTreeviewMarker, setTreeviewMarker } from "./parse-field.ts";

/** Marks in the pattern what is hovered in its explanation. */
export const treeviewHoverPlugin = ViewPlugin.define((view: EditorView) => {
  const follow: AppEventListener<"REGEX_TREEVIEW_LABEL_HOVER"> = (_event, marker) => {
    // A dispatch in the middle of a composition would end it.
    if (marker === getTreeviewMarker(view.state) || view.composing) return;
    view.dispatch({ effects: setTreeviewMarker.of(marker) });
  };
  appEvents.on("REGEX_TREEVIEW_LABEL_HOVER", follow);
  return { destroy: () => appEvents.off("REGEX_TREEVIEW_LABEL_HOVER", follow) };
});
