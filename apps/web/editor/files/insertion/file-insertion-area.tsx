import { type DragEvent, useCallback, useEffect, useImperativeHandle, useRef } from "react";
import { createPortal } from "react-dom";
import {
  endDesktopFileImport,
  takeDesktopFileImport,
  useDesktopLoading,
} from "../../../bridge/index.ts";
import { firstView } from "../../../page/index.ts";
import {
  getFlushedState,
  selectSelectedTestString,
  testStringSelected,
  useAppStore,
} from "../../../store/index.ts";
import { createLateComponent, loadAfter } from "../../../ui/index.ts";
import type { FileInsertionAreaProps } from "../../text-editor/index.ts";
import { MAX_EDITOR_TEXT_LENGTH } from "../loading/file-load-error.ts";
import { createUrlFileSource, type FileSource, toFileSources } from "../loading/file-source.ts";
import { appendToEditor, appendToWorkspace } from "./append-loaded-text.ts";
import { FileBrowseContext } from "./browse-files-button.tsx";
import type { FileInsertionMode } from "./file-drop-overlay.tsx";
import { areWorkspaces, useFileDropZone } from "./use-file-drop-zone.ts";
import { loadFileLoadingDialogs, useFileLoading } from "./use-file-loading.ts";

const FileDropOverlay = createLateComponent(
  loadAfter(firstView, async () => (await import("./file-drop-overlay.tsx")).FileDropOverlay),
);
const FileLoadingDialogs = createLateComponent(loadFileLoadingDialogs);

/** Takes files for an editor: dropped on it, picked for it, or handed over by the shell. */
export function FileInsertionArea({ children, editor, options, ref }: FileInsertionAreaProps) {
  const store = useAppStore();
  const { loadFiles, cancel, ...state } = useFileLoading();
  const { dropZoneContainer, hideDropZone } = useFileDropZone(editor);
  const input = useRef<HTMLInputElement>(null);
  const { testStringKey, onAddTestStrings } = options;
  useDesktopLoading(state.isLoading);

  const openFiles = useCallback(() => {
    // Not with their text: by then the user may be typing elsewhere.
    editor.current?.focus();
    input.current?.click();
  }, [editor]);
  useImperativeHandle(ref, () => ({ openFiles }), [openFiles]);

  async function insertFiles(
    sources: readonly FileSource[],
    mode: FileInsertionMode = "append",
  ): Promise<void> {
    const view = editor.current;
    if (sources.length === 0) return;
    if (mode === "add") {
      if (!onAddTestStrings) return;
      const getSelected = () => selectSelectedTestString(getFlushedState(store));
      const selected = getSelected();
      await loadFiles(sources, {
        maxCombinedLength: null,
        apply(files) {
          const present = getSelected();
          onAddTestStrings(files);
          // Who writes into a test string meanwhile goes on there.
          if (present !== selected) store.dispatch(testStringSelected(present.key));
        },
      });
      return;
    }
    if (!view) return;
    await loadFiles(sources, {
      maxCombinedLength: MAX_EDITOR_TEXT_LENGTH - view.state.doc.length,
      async apply(files) {
        const text = files.map(({ content }) => content).join("\n");
        const lines = view.state.toText(text);
        // Both to part a long text into lines and to take it into the editor keep the page busy.
        await new Promise((resolve) => setTimeout(resolve));
        const shownKey = store.getState().regexEditor.selectedTestStringKey;
        // The user may have gone to another test string in the meantime, or to another part of the page.
        const isShown = !testStringKey || testStringKey === shownKey;
        if (isShown && view.dom.isConnected) {
          const hasFormerText = view.state.doc.length > 0;
          const start = appendToEditor(view, lines);
          if (!hasFormerText) return;
          const { doc } = view.state;
          // The text is there, with or without the notice.
          import("./tell-of-former-text.tsx").then(
            ({ tellOfFormerText }) => tellOfFormerText(view, doc, start),
            () => {},
          );
        } else {
          appendToWorkspace(store, testStringKey ?? null, text);
        }
      },
    });
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: the file is for the first text of the tab
  useEffect(() => {
    const file = testStringKey ? takeDesktopFileImport() : null;
    if (file) insertFiles([createUrlFileSource(file)], "add").then(endDesktopFileImport);
  }, []);

  function handleDrop(event: DragEvent, mode: FileInsertionMode) {
    if (areWorkspaces(event.dataTransfer)) return;
    event.preventDefault();
    event.stopPropagation();
    hideDropZone();
    editor.current?.focus();
    insertFiles(toFileSources(event.dataTransfer.files), mode);
  }

  return (
    <FileBrowseContext value={openFiles}>
      {children}
      <input
        ref={input}
        type="file"
        multiple
        hidden
        onChange={({ currentTarget }) => {
          insertFiles(toFileSources(currentTarget.files));
          // Otherwise the same file could not be picked again.
          currentTarget.value = "";
        }}
      />
      {dropZoneContainer &&
        createPortal(
          <FileDropOverlay
            onCancel={hideDropZone}
            onDrop={handleDrop}
            showSeparateFiles={onAddTestStrings !== undefined}
          />,
          dropZoneContainer,
        )}
      {(state.isLoading || state.pendingFile || state.pendingPassword) && (
        <FileLoadingDialogs {...state} onCancel={cancel} />
      )}
    </FileBrowseContext>
  );
}
