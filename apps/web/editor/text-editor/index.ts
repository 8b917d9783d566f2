export { documentTextField, getDocumentText, hasDocumentTextChanged } from "./document-text.ts";
export {
  type EditorSurroundings,
  EditorSurroundingsContext,
  type FileInsertionAreaProps,
  type FileInsertionHandle,
  type FileInsertionOptions,
  type LoadedFile,
} from "./editor-surroundings.ts";
export { type FindKeyBinding, getFindKeyBindings } from "./find/find-keys.ts";
export { BodyPortal } from "./hover/body-portal.tsx";
export { EditorHoverTooltip } from "./hover/editor-hover-tooltip.tsx";
export { getRangeRect, type HoverFragment } from "./hover/hover-fragment.ts";
export {
  createHoverOutlineMarks,
  hoverOutlinePlugin,
  type OutlineHighlight,
} from "./hover/hover-outline.ts";
export {
  createHoverStore,
  type HoverData,
  type HoverStore,
  isSameHoverToken,
  type ScreenRect,
} from "./hover/hover-store.ts";
export { HoverTracker } from "./hover/hover-tracker.ts";
export { findVisualRowBoundary } from "./hover/visual-row-boundary.ts";
export {
  getLineEditingShortcuts,
  type LineEditingShortcut,
} from "./line-editing/line-editing-keys.ts";
export { getLineEndingOptions } from "./line-endings/line-ending-options.ts";
export {
  lineEndingFacet,
  setLineEnding,
} from "./line-endings/line-ending-state.ts";
export { ReadOnlyText } from "./read-only-text.tsx";
export { isUserEdit, replaceEditorText } from "./replace-editor-text.ts";
export type { SelectionTarget } from "./selection-target.ts";
export { type MatchLookup, matchLookupFacet } from "./status-bar/match-lookup.ts";
export type { GetPieces, Piece } from "./text-direction/mixed-rows.ts";
export { directionLoader, mixedRowFacet, rightToLeft } from "./text-direction/right-to-left.ts";
export type { Stretch } from "./text-direction/text-boxes.ts";
export { TextEditor, type TextEditorHandle, type TextEditorProps } from "./text-editor.tsx";
export { useEditorSelector } from "./use-editor-selector.ts";
export { ShownDocumentsProvider, useShownDocument } from "./use-shown-document.tsx";
