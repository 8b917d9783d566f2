import { openSearchPanel } from "@codemirror/search";
import { EditorState, type Extension } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import {
  memo,
  type ReactNode,
  type Ref,
  startTransition,
  useContext,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { createPageValue, type PageValue, usePageValue } from "../../page/index.ts";
import { shallowEqual, useAppSelector } from "../../store/index.ts";
import { joinClasses } from "../../ui/index.ts";
import {
  createEditorExtensions,
  reconfigureEditorExtensions,
  type TextEditorOptions,
} from "./editor-extensions.ts";
import {
  type EditorSurroundings,
  EditorSurroundingsContext,
  type FileInsertionHandle,
  type FileInsertionOptions,
} from "./editor-surroundings.ts";
import { leaveReplacedText } from "./leave-replaced-text.ts";
import { applyLineEndingMode } from "./line-endings/line-ending-state.ts";
import { createPlaceholderElement, PlaceholderPortal } from "./placeholder.tsx";
import type { SelectionTarget } from "./selection-target.ts";
import styles from "./text-editor.module.css";
import { useLargePaste } from "./use-large-paste.tsx";

/** What the owner of a text editor can ask of it. */
export interface TextEditorHandle {
  focus: () => void;
  /** Gives it the focus, with all of its text selected. */
  select: () => void;
  /** Opens the file picker, if the editor takes files. */
  openFiles: () => void;
  /** Opens the find panel, if the editor has one. */
  openSearch: () => void;
}

/** Callbacks and extensions must be stable: with a new one all options of the editor are set anew. */
export interface TextEditorProps
  extends Pick<TextEditorOptions, "onChange" | "onFocus" | "onBlur" | "onScroll" | "onMouseMove"> {
  /** Gets a pasted text first; true when it has dealt with it. */
  onPaste?: (text: string, view: EditorView) => boolean;
  /** Called once, right after the editor is there. */
  onCreate?: (view: EditorView) => void;
  /** Given, Enter calls it and writes nothing. */
  onEnterClick?: () => void;
  /** The first text; later ones go in through `replaceEditorText`. */
  defaultValue?: string;
  singleLine?: boolean;
  className?: string;
  readOnly?: boolean;
  wrapLines?: boolean;
  wrapPlaceholder?: boolean;
  showLineNumbers?: boolean;
  searchable?: boolean;
  /** Shows the status bar while the user wants one. */
  showMatchInfo?: boolean;
  /** False keeps every line break as it comes. */
  normalizeLineEndings?: boolean;
  /** Offers what the assistant can do with a selection. */
  allowSelectionAttachment?: boolean;
  placeholder?: ReactNode;
  ariaLabel?: string;
  extensions?: Extension;
  /** Only the value of the first render counts. */
  autoFocus?: boolean;
  ref?: Ref<TextEditorHandle>;
  /** Pasted texts of this length or more, in UTF-16 code units, need a confirmation. */
  maxSafePaste?: number;
  fileInsertion?: FileInsertionOptions;
}

/** The one text box of the application for patterns and subject texts. */
export const TextEditor = memo(function TextEditor({
  onChange,
  onFocus,
  onBlur,
  onScroll,
  onMouseMove,
  onPaste,
  onCreate,
  onEnterClick,
  defaultValue = "",
  singleLine = false,
  className,
  readOnly = false,
  wrapLines = true,
  wrapPlaceholder = true,
  showLineNumbers = false,
  searchable = false,
  showMatchInfo = false,
  normalizeLineEndings = true,
  allowSelectionAttachment = false,
  placeholder,
  ariaLabel,
  extensions,
  autoFocus = false,
  ref,
  maxSafePaste = 1_000_000,
  fileInsertion,
}: TextEditorProps) {
  const { FileInsertionArea, SelectionAssistantPopover } = useContext(EditorSurroundingsContext);
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  const { defaultTabBehavior, displayWhitespace, lineEnding, matchInfoPanel } = useAppSelector(
    ({ settings }) => settings,
  );
  const isReadOnly = readOnly || isEmbedded;

  const container = useRef<HTMLDivElement>(null);
  const editor = useRef<EditorView>(null);
  const fileArea = useRef<FileInsertionHandle>(null);
  const [isCreated, setIsCreated] = useState(false);
  const [atCreation] = useState({ text: defaultValue, autoFocus, onCreate });
  const [placeholderElement] = useState(createPlaceholderElement);
  const [findPanel] = useState(() => createPageValue<ReactNode>(null));
  const [statusBar] = useState(() => createPageValue<ReactNode>(null));
  const [selectionTarget] = useState(() => createPageValue<SelectionTarget | null>(null));
  const { handlePaste, largePasteDialog } = useLargePaste({ editor, maxSafePaste, onPaste });

  const placeholderText = typeof placeholder === "string" ? placeholder : undefined;
  const hasPlaceholderElement = Boolean(placeholder) && placeholderText === undefined;
  const options = useUnchanged<TextEditorOptions>({
    onChange,
    onFocus,
    onBlur,
    onScroll,
    onMouseMove,
    onPaste: handlePaste,
    onEnterClick,
    onSelectionToolbarChange: allowSelectionAttachment ? selectionTarget.set : undefined,
    onSearchPanelChange: searchable ? findPanel.set : undefined,
    onMatchInfoPanelChange: showMatchInfo && matchInfoPanel ? statusBar.set : undefined,
    readOnly: isReadOnly,
    wrapLines,
    singleLine,
    showLineNumbers,
    placeholderText,
    placeholderElement: hasPlaceholderElement ? placeholderElement : undefined,
    ariaLabel: ariaLabel ?? placeholderText,
    extraExtensions: extensions,
    lineEndingMode: normalizeLineEndings ? (isReadOnly ? "auto" : lineEnding) : null,
    enableInsertTab: !defaultTabBehavior,
    visualizeWhitespace: displayWhitespace,
  });

  useLayoutEffect(() => {
    if (editor.current) {
      editor.current.dispatch({ effects: reconfigureEditorExtensions(options) });
      return;
    }
    if (!container.current) return;
    const view = createEditor(container.current, atCreation.text, options);
    editor.current = view;
    atCreation.onCreate?.(view);
    applyLineEndingMode(view);
    if (atCreation.autoFocus) view.focus();
    setIsCreated(true);
  }, [options, atCreation]);

  useLayoutEffect(
    () => () => {
      editor.current?.destroy();
      editor.current = null;
    },
    [],
  );

  useImperativeHandle(
    ref,
    () => ({
      focus: () => editor.current?.focus(),
      select() {
        if (!editor.current) return;
        const { dom, state } = editor.current;
        editor.current.dispatch({ selection: { anchor: 0, head: state.doc.length } });
        editor.current.focus();
        dom.scrollIntoView({ block: "nearest" });
      },
      openFiles: () => fileArea.current?.openFiles(),
      openSearch: () => {
        if (searchable && editor.current) openSearchPanel(editor.current);
      },
    }),
    [searchable],
  );

  const shownPlaceholder = hasPlaceholderElement && (
    <PlaceholderPortal element={placeholderElement}>{placeholder}</PlaceholderPortal>
  );
  return (
    <>
      <div
        ref={container}
        className={joinClasses(styles.editor, className)}
        data-wrap-placeholder={wrapPlaceholder}
        translate="no"
        dir="ltr"
      />
      <Outlet content={findPanel} />
      <LaterOutlet content={statusBar} />
      {allowSelectionAttachment && SelectionAssistantPopover && (
        <SelectionOutlet target={selectionTarget} Popover={SelectionAssistantPopover} />
      )}
      {FileInsertionArea && fileInsertion?.enabled && !isReadOnly && isCreated ? (
        <FileInsertionArea ref={fileArea} editor={editor} options={fileInsertion}>
          {shownPlaceholder}
        </FileInsertionArea>
      ) : (
        shownPlaceholder
      )}
      {largePasteDialog}
    </>
  );
});

/** Gives the same record as long as nothing in it changes. */
function useUnchanged<Value extends object>(value: Value): Value {
  const [kept, setKept] = useState(value);
  if (shallowEqual(kept, value)) return kept;
  setKept(value);
  return value;
}

/*
 * What changes with every key press is drawn by components of its own, so that the text editor and
 * all it holds are not drawn again.
 */

function Outlet({ content }: { content: PageValue<ReactNode> }) {
  return usePageValue(content);
}

/** Lets what was typed be shown first, and has React do nothing at all before that. */
function LaterOutlet({ content }: { content: PageValue<ReactNode> }) {
  const [shown, setShown] = useState(content.get);
  useLayoutEffect(
    () => content.subscribe(() => startTransition(() => setShown(content.get()))),
    [content],
  );
  return shown;
}

interface SelectionOutletProps {
  target: PageValue<SelectionTarget | null>;
  Popover: NonNullable<EditorSurroundings["SelectionAssistantPopover"]>;
}

function SelectionOutlet({ target, Popover }: SelectionOutletProps) {
  return <Popover target={usePageValue(target)} />;
}

function createEditor(parent: Element, text: string, options: TextEditorOptions): EditorView {
  return new EditorView({
    parent,
    state: EditorState.create({
      doc: text,
      selection: { anchor: text.length },
      extensions: createEditorExtensions(options, text),
    }),
    // Without its place in the page an editor cannot measure what it draws.
    dispatchTransactions(transactions, view) {
      if (!view.dom.isConnected || !view.contentDOM.isConnected) return;
      leaveReplacedText(view, transactions);
      view.update(transactions);
    },
  });
}
