import type { EditorState } from "@codemirror/state";
import {
  Decoration,
  type DecorationSet,
  type EditorView,
  ViewPlugin,
  type ViewUpdate,
} from "@codemirror/view";
import { getTokenAtOffset } from "@sievelab/regex-parser";
import { type AppEventListener, appEvents } from "../../../page/index.ts";
import { createHoverOutlineMarks } from "../../text-editor/index.ts";
import { getRegexParseState, getTreeviewMarker, setTreeviewMarker } from "./parse-field.ts";
import { getTokenOutlineClassName } from "./syntax-painting.ts";

/**
 * Marks in the pattern what is hovered in its explanation. It has to come before the colours of the
 * syntax: then its marks lie within theirs, where no background covers them.
 */
export const treeviewHoverPlugin = ViewPlugin.define(
  (view: EditorView) => {
    const follow: AppEventListener<"REGEX_TREEVIEW_LABEL_HOVER"> = (_event, marker) => {
      // A dispatch in the middle of a composition would end it.
      if (marker === getTreeviewMarker(view.state) || view.composing) return;
      view.dispatch({ effects: setTreeviewMarker.of(marker) });
    };
    appEvents.on("REGEX_TREEVIEW_LABEL_HOVER", follow);
    return {
      decorations: outlineMarker(view.state),
      update({ startState, state }: ViewUpdate) {
        if (getTreeviewMarker(state) === getTreeviewMarker(startState)) return;
        this.decorations = outlineMarker(state);
      },
      destroy: () => appEvents.off("REGEX_TREEVIEW_LABEL_HOVER", follow),
    };
  },
  { decorations: ({ decorations }) => decorations },
);

function outlineMarker(state: EditorState): DecorationSet {
  const { parseResult, treeviewMarker } = getRegexParseState(state);
  if (!treeviewMarker) return Decoration.none;
  const { primary } = treeviewMarker;
  const token = primary && getTokenAtOffset(parseResult.tokens, primary.start).containingToken;
  const className = token && getTokenOutlineClassName(token, state);
  const look = className ? { className } : { color: "var(--color-text)" };
  return Decoration.set(createHoverOutlineMarks(treeviewMarker, state.doc.length, look), true);
}
