import { historyKeymap, insertTab, redo } from "@codemirror/commands";
import {
  Compartment,
  EditorState,
  type Extension,
  Prec,
  type StateEffect,
  Transaction,
} from "@codemirror/state";
import {
  drawSelection,
  dropCursor,
  EditorView,
  keymap,
  lineNumbers,
  placeholder,
  type ViewUpdate,
} from "@codemirror/view";
import type { LineEndingMode } from "../../page/formats/index.ts";
import { cursorBlink } from "./cursor-blink.ts";
import { documentTextField, getDocumentText, hasDocumentTextChanged } from "./document-text.ts";
import { editingCompartment, editingExtension } from "./editing-mode.ts";
import { findExtension } from "./find/find-extension.tsx";
import { lineEditingKeymap } from "./line-editing/line-editing-keys.ts";
import { lineBreakPairs } from "./line-endings/line-break-pairs.ts";
import { lineEndingHandling } from "./line-endings/line-ending-filter.ts";
import { lineEndingCompartment, lineEndingExtensions } from "./line-endings/line-ending-state.ts";
import type { PanelOutlet } from "./panel-portal.ts";
import { placeholderPlugin } from "./placeholder.tsx";
import { type SelectionTarget, selectionToolbarTracker } from "./selection-target.ts";
import { statusBarPanel } from "./status-bar/status-bar-panel.tsx";
import { rightToLeftWatch } from "./text-direction/right-to-left.ts";
import { textDragging } from "./text-dragging.ts";
import { singleLineFilter } from "./text-filters.ts";
import { textKeymap } from "./text-keymap.ts";
import { endOfLineWidgets } from "./whitespace/end-of-line-widgets.ts";
import { specialCharacterRuns } from "./whitespace/special-character-runs.ts";
import { specialCharacterLabels, whitespaceMarks } from "./whitespace/whitespace-marks.ts";

type DomHandler<Name extends keyof DocumentEventMap> = (
  event: DocumentEventMap[Name],
  view: EditorView,
) => void;

/** Hears of every change of the text, of those by `replaceEditorText` too; see `isUserEdit`. */
export type TextChangeHandler = (text: string, update: ViewUpdate) => void;

/** All that a text editor can be told while it lives. */
export interface TextEditorOptions {
  onChange?: TextChangeHandler;
  readOnly: boolean;
  wrapLines: boolean;
  placeholderText?: string;
  placeholderElement?: HTMLElement;
  ariaLabel?: string;
  extraExtensions?: Extension;
  showLineNumbers: boolean;
  /** Null keeps every line break as it comes and "\n" between the lines. */
  lineEndingMode: LineEndingMode | null;
  /** Given, the text can be searched. */
  onSearchPanelChange?: PanelOutlet;
  /** Given, the status bar is shown. */
  onMatchInfoPanelChange?: PanelOutlet;
  onSelectionToolbarChange?: (target: SelectionTarget | null) => void;
  enableInsertTab: boolean;
  onFocus?: DomHandler<"focus">;
  onBlur?: DomHandler<"blur">;
  onScroll?: DomHandler<"scroll">;
  onMouseMove?: DomHandler<"mousemove">;
  onPaste: (event: ClipboardEvent, view: EditorView) => boolean;
  visualizeWhitespace: boolean;
  singleLine: boolean;
  onEnterClick?: () => void;
}

interface OptionGroup {
  compartment: Compartment;
  build: (options: TextEditorOptions) => Extension;
}

function optionGroup(build: OptionGroup["build"], compartment = new Compartment()): OptionGroup {
  return { compartment, build };
}

/** What depends on an option, so that it can change while the editor lives; earlier groups win. */
const optionGroups: readonly OptionGroup[] = [
  optionGroup(({ lineEndingMode }) => (lineEndingMode ? lineEndingHandling(lineEndingMode) : [])),
  optionGroup(({ onSelectionToolbarChange: onChange }) =>
    onChange ? selectionToolbarTracker(onChange) : [],
  ),
  optionGroup(({ onSearchPanelChange: outlet }) => (outlet ? findExtension(outlet) : [])),
  optionGroup(({ onMatchInfoPanelChange: outlet, onSearchPanelChange }) =>
    outlet ? statusBarPanel(outlet, onSearchPanelChange !== undefined) : [],
  ),
  optionGroup(({ singleLine, readOnly }) =>
    singleLine || readOnly ? [] : keymap.of(lineEditingKeymap),
  ),
  optionGroup(({ onChange }) => (onChange ? changeListener(onChange) : [])),
  optionGroup(({ onEnterClick }) => (onEnterClick ? enterKey(onEnterClick) : [])),
  optionGroup(({ singleLine }) => (singleLine ? singleLineFilter : [])),
  optionGroup(({ readOnly }) => editingExtension(readOnly), editingCompartment),
  optionGroup(({ onFocus, onBlur, onScroll, onMouseMove, onPaste }) => [
    EditorView.domEventObservers({
      focus: (event, view) => onFocus?.(event, view),
      blur: (event, view) => onBlur?.(event, view),
      scroll: (event, view) => onScroll?.(event, view),
      mousemove: (event, view) => onMouseMove?.(event, view),
    }),
    EditorView.domEventHandlers({ paste: onPaste }),
  ]),
  optionGroup(({ visualizeWhitespace }) =>
    visualizeWhitespace
      ? [whitespaceMarks, specialCharacterRuns, specialCharacterLabels, endOfLineWidgets]
      : [],
  ),
  optionGroup(({ placeholderText, placeholderElement, ariaLabel }) => [
    // A screen reader would read it in place of what has been typed.
    EditorView.contentAttributes.of(({ state }) =>
      state.doc.length > 0 ? { "aria-placeholder": "" } : null,
    ),
    placeholderElement ? placeholderPlugin(placeholderElement) : placeholder(placeholderText ?? ""),
    ariaLabel ? EditorView.contentAttributes.of({ "aria-label": ariaLabel }) : [],
  ]),
  optionGroup(({ showLineNumbers }) => (showLineNumbers ? lineNumbers() : [])),
  optionGroup(({ wrapLines }) => (wrapLines ? EditorView.lineWrapping : [])),
  optionGroup(({ enableInsertTab, readOnly }) => (enableInsertTab && !readOnly ? tabKey : [])),
];

const tabKey = keymap.of([{ key: "Tab", run: insertTab, preventDefault: true }]);

/** With Caps Lock on, Shift gives the small letter, which the editor would take for the key that undoes. */
const redoWithCapsLock = Prec.high(
  EditorView.domEventHandlers({
    keydown({ key, ctrlKey, metaKey, shiftKey }, view) {
      if (key !== "z" || !shiftKey || !(ctrlKey || metaKey)) return false;
      redo(view);
      return true;
    },
  }),
);

/** Text fades within the padding, so the cursor must not come to rest there. */
const clearOfPadding = EditorView.scrollMargins.of(({ documentPadding }) => documentPadding);

/**
 * The browser puts the cursor at the start of a text that gets the focus from a closing dialog, and
 * leaves it elsewhere after a click on a placeholder. The editor would notice a little later, when the
 * next letters may have been typed, and after a click beside the dialog not at all.
 */
const selectionAtFocus = EditorView.domEventObservers({
  focus(_, view) {
    const { anchor, head } = view.state.selection.main;
    const [start, end] = [view.domAtPos(anchor), view.domAtPos(head)];
    getSelection()?.setBaseAndExtent(start.node, start.offset, end.node, end.offset);
  },
});

const extraCompartment = new Compartment();

/** All extensions of a new editor. */
export function createEditorExtensions(options: TextEditorOptions, initialText: string): Extension {
  const { lineEndingMode, extraExtensions = [] } = options;
  return [
    documentTextField,
    lineEndingMode
      ? lineEndingCompartment.of(lineEndingExtensions(lineEndingMode, initialText))
      : EditorState.lineSeparator.of("\n"),
    lineBreakPairs,
    optionGroups.map(({ compartment, build }) => compartment.of(build(options))),
    redoWithCapsLock,
    keymap.of([...textKeymap, ...historyKeymap]),
    drawSelection(),
    dropCursor(),
    cursorBlink,
    clearOfPadding,
    selectionAtFocus,
    textDragging,
    rightToLeftWatch,
    extraCompartment.of(extraExtensions),
  ];
}

/** What brings a living editor up to date with its options. */
export function reconfigureEditorExtensions(options: TextEditorOptions): StateEffect<unknown>[] {
  return [
    ...optionGroups.map(({ compartment, build }) => compartment.reconfigure(build(options))),
    extraCompartment.reconfigure(options.extraExtensions ?? []),
  ];
}

function changeListener(onChange: TextChangeHandler): Extension {
  return EditorView.updateListener.of((update) => {
    if (!update.docChanged) return;
    const { startState, state } = update;
    if (hasDocumentTextChanged(startState, state) || wasConvertedBack(update)) {
      onChange(getDocumentText(state), update);
    }
  });
}

/** A text of the owner that came out as the old one after its line breaks were converted. */
function wasConvertedBack({ transactions }: ViewUpdate): boolean {
  return transactions.some((transaction) => transaction.annotation(Transaction.remote) === false);
}

function enterKey(onEnterClick: () => void): Extension {
  const run = () => {
    onEnterClick();
    return true;
  };
  return keymap.of([{ key: "Enter", run, preventDefault: true }]);
}
