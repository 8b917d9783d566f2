import { type TextKey, t } from "@sievelab/translations";
import { useCallback } from "react";
import { createPageValue, showToast, trackEvent, usePageValue } from "../../../page/index.ts";
import { settingsUpdated, useAppStore, watchState } from "../../../store/index.ts";
import type { LoadedFile } from "../../text-editor/index.ts";
import type { FileLoadMode } from "../loading/choose-file-loader.ts";
import { FileLoadError, type FileLoadErrorCode } from "../loading/file-load-error.ts";
import type { FileLoaderKind, FileLoadProgress, PasswordReason } from "../loading/file-loader.ts";
import type { FileSource } from "../loading/file-source.ts";
import type { FileBatchOptions } from "../loading/load-file-batch.ts";
import { batchQueue } from "./batch-queue.ts";

/** Where the texts of loaded files go. */
export interface FileLoadTarget {
  /** How long they may be together, in UTF-16 code units; null when each stands alone. */
  maxCombinedLength: number | null;
  /** Throws a `FileLoadError` when they have no room any more. */
  apply: (files: LoadedFile[]) => void | Promise<void>;
}

/** What is being loaded, and what the user is asked about it. */
export interface FileLoadingState {
  isLoading: boolean;
  /** Only of files with pages. */
  progress: FileLoadProgress | null;
  pendingFile: {
    fileName: string;
    preferredFormat: FileLoaderKind;
    /** `remember` makes it the way for all files to come. */
    chooseMode: (mode: FileLoadMode, remember: boolean) => void;
  } | null;
  pendingPassword: {
    fileName: string;
    reason: PasswordReason;
    onSubmit: (password: string | null) => void;
  } | null;
}

export const loadFileLoadingDialogs = async () =>
  (await import("./file-loading-dialogs.tsx")).FileLoadingDialogs;

const idle: FileLoadingState = {
  isLoading: false,
  progress: null,
  pendingFile: null,
  pendingPassword: null,
};

/** Of the page: who goes to another part of it and comes back finds the file still loading, or its question. */
const loadingState = createPageValue(idle);

const update = (changes: Partial<FileLoadingState>) =>
  loadingState.set({ ...loadingState.get(), ...changes });

/** Ends what is being loaded, which then comes to nothing. */
function cancel(): void {
  batchQueue.abort();
  loadingState.set(idle);
}

const failures: Record<FileLoadErrorCode, TextKey> = {
  "invalid-file": "Unable to load file “{1}” because it is invalid.",
  locked: "Unable to load file “{1}” because it has a password. Save a copy without one.",
  "no-text": "Unable to load file “{1}” because it has no searchable text.",
  "text-too-large": "Unable to load file “{1}” because it is too large for the editor.",
  "line-too-long": "Unable to load file “{1}” because one of its lines is too long.",
};

function explainFailure(error: unknown): TextKey {
  if (error instanceof FileLoadError) return failures[error.code];
  // Without the right to read it, or gone since it was chosen.
  const isUnreadable =
    error instanceof DOMException && ["NotReadableError", "NotFoundError"].includes(error.name);
  return isUnreadable
    ? "Unable to load file “{1}” because it cannot be read."
    : "Unable to load file “{1}” because an unexpected error occurred.";
}

function reportFailure(fileName: string, error: unknown): void {
  console.warn("Unable to load file", fileName, error);
  showToast(t(explainFailure(error), fileName), { type: "error" });
}

/**
 * Loads files, one batch after the other, and asks the user what it must know. Only the user and another
 * workspace end what was begun.
 */
export function useFileLoading() {
  const store = useAppStore();
  const state = usePageValue(loadingState);

  const loadFiles = useCallback(
    (
      sources: readonly FileSource[],
      { maxCombinedLength, apply }: FileLoadTarget,
    ): Promise<void> => {
      trackEvent("tool.used", { tool: "file-loading", action: "load" });
      const getWorkspace = () => store.getState().regexEditor.routeLoadId;
      const workspace = getWorkspace();
      // The setting itself changes only when the shell page has answered.
      let rememberedMode: FileLoadMode | null = null;

      const createOptions = (signal: AbortSignal): FileBatchOptions => ({
        maxCombinedLength,
        signal,
        getMode: () => rememberedMode ?? store.getState().settings.fileLoadingMode,
        onFileStart: () => loadingState.set({ ...idle, isLoading: true }),
        onProgress: (progress) => update({ progress }),
        onFileEnd: () => loadingState.set(idle),
        onError: reportFailure,
        onNoText: (fileName) =>
          showToast(t("“{1}” is not a text file. Its bytes are shown as characters.", fileName), {
            type: "warning",
          }),
        requestMode: (fileName, preferredFormat) =>
          waitForChoice(signal, (answer) => {
            const chooseMode = (mode: FileLoadMode, remember: boolean) => {
              if (remember) {
                rememberedMode = mode;
                store.dispatch(settingsUpdated({ fileLoadingMode: mode }));
              }
              update({ isLoading: true });
              answer(mode);
            };
            update({ isLoading: false, pendingFile: { fileName, preferredFormat, chooseMode } });
          }),
        requestPassword: (fileName, reason) =>
          waitForChoice(signal, (answer) => {
            const onSubmit = (password: string | null) => {
              update({ pendingPassword: null });
              answer(password);
            };
            update({ pendingPassword: { fileName, reason, onSubmit } });
          }),
      });

      return batchQueue.add(async (signal) => {
        const isWanted = () => !signal.aborted && getWorkspace() === workspace;
        if (!isWanted()) return;
        const stopWatching = watchState(store, getWorkspace, cancel);
        try {
          const [{ loadFileBatch }] = await Promise.all([
            import("../loading/load-file-batch.ts"),
            // Without its dialogs it would wait for answers that nobody can give.
            loadFileLoadingDialogs(),
          ]);
          const files = await loadFileBatch(sources, createOptions(signal));
          if (files.length > 0 && isWanted()) await apply(files);
        } catch (error) {
          reportFailure(sources.map(({ name }) => name).join(", "), error);
        } finally {
          stopWatching();
        }
      });
    },
    [store],
  );

  return { ...state, loadFiles, cancel };
}

/** Asks the user something and waits for the answer; null when the signal is aborted before. */
function waitForChoice<Choice>(
  signal: AbortSignal,
  ask: (answer: (choice: Choice | null) => void) => void,
): Promise<Choice | null> {
  return new Promise((resolve) => {
    if (signal.aborted) return resolve(null);
    signal.addEventListener("abort", () => resolve(null), { once: true });
    ask(resolve);
  });
}
