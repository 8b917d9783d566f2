/*
 * Connects the pattern's tokens to the hover tools of the text editor. The tracker translates a
 * position under the pointer into a token and its place on the screen, the store holds the result,
 * and the outline plugin calls outlineToken to draw it. Both halves have to be given the same
 * store.
 */
import type { EditorState, Extension, Range } from "@codemirror/state";
import { type Decoration, ViewPlugin } from "@codemirror/view";
import { getReferenceHighlights, getTokenAtOffset, type Token } from "@sievelab/regex-parser";
import {
  createHoverOutlineMarks,
  getRangeRect,
  type HoverData,
  type HoverFragment,
  type HoverStore,
  HoverTracker,
  hoverOutlinePlugin,
} from "../../text-editor/index.ts";
import { getParseResult } from "./parse-field.ts";
import { getTokenOutlineClassName } from "./syntax-painting.ts";

/** Finds the token under the pointer. */
class RegexTokenHoverTracker extends HoverTracker<Token> {
  getHoverData(pos: number, fragment: HoverFragment): HoverData<Token> | null {
    const { tokens } = getParseResult(this.view.state);
    const { containingToken: token } = getTokenAtOffset(tokens, pos);
    // Null means that there is nothing to hover, as between tokens or on one marked to be ignored.
    if (!token || token.ignoreToken) return null;
    const range = { from: token.position.start, to: token.position.end };
    return { token, matchPos: pos, rect: getRangeRect(this.view, range, fragment) };
  }
}

function outlineToken(token: Token, state: EditorState): Range<Decoration>[] {
  const className = getTokenOutlineClassName(token, state);
  // A token can have several highlights; each gets its own outline, all in one class.
  return getReferenceHighlights(token).flatMap((highlight) =>
    createHoverOutlineMarks(highlight, state.doc.length, { className }),
  );
}

/** Keeps the hovered token in the store and outlines it. */
export function regexTokenHoverExtension(store: HoverStore<Token>): Extension {
  return [
    ViewPlugin.define((view) => new RegexTokenHoverTracker(view, store)),
    hoverOutlinePlugin(store, outlineToken),
  ];
}
