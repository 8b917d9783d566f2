import type { LoadedFile } from "../../text-editor/index.ts";
import { chooseFileLoader, type FileLoaderChoice } from "./choose-file-loader.ts";
import { FileLoadError, FileSkippedError, MAX_EDITOR_TEXT_LENGTH } from "./file-load-error.ts";
import type { FileLoader, FileLoadProgress, PasswordReason } from "./file-loader.ts";
import type { FileSource } from "./file-source.ts";

/**
 * In UTF-16 code units. Wrapped in a narrow window, a longer line is higher than the browser can
 * draw, and the page would never get done with it.
 */
const MAX_LINE_LENGTH = 2 ** 25;

export interface FileBatchOptions extends FileLoaderChoice {
  /** How long all texts together may be when joined by line breaks; null when each stands alone. */
  maxCombinedLength: number | null;
  onFileStart: () => void;
  onProgress: (progress: FileLoadProgress) => void;
  onFileEnd: () => void;
  /** A file that cannot be loaded does not keep the others from it. */
  onError: (fileName: string, error: unknown) => void;
  /** Gives null when the file is to be left out. */
  requestPassword: (fileName: string, reason: PasswordReason) => Promise<string | null>;
}

/** Loads files one after the other. An abort leaves none, not even those that were read before. */
export async function loadFileBatch(
  sources: readonly FileSource[],
  options: FileBatchOptions,
): Promise<LoadedFile[]> {
  const { maxCombinedLength, signal, onFileStart, onFileEnd, onError } = options;
  const files: LoadedFile[] = [];
  let room = maxCombinedLength ?? MAX_EDITOR_TEXT_LENGTH;
  for (const source of sources) {
    try {
      signal.throwIfAborted();
      onFileStart();
      const loader = await chooseFileLoader(source, options);
      if (!loader) return [];
      const content = await loadFileText(source, loader, room, options);
      files.push({ name: source.name, content });
      if (maxCombinedLength !== null) room -= content.length + 1;
    } catch (error) {
      if (signal.aborted) return [];
      if (!(error instanceof FileSkippedError)) onError(source.name, error);
    }
    if (signal.aborted) return [];
    onFileEnd();
  }
  return files;
}

async function loadFileText(
  source: FileSource,
  loader: FileLoader,
  maxLength: number,
  { signal, onProgress, requestPassword }: FileBatchOptions,
): Promise<string> {
  if (source.size > getMaxSize(loader, maxLength)) throw new FileLoadError("text-too-large");
  const file = await source.read(signal);
  signal.throwIfAborted();
  const text = await loader.load(file, {
    maxLength,
    signal,
    onProgress,
    requestPassword: (reason) => requestPassword(source.name, reason),
  });
  if (hasEndlessLine(text)) throw new FileLoadError("line-too-long");
  return text;
}

function hasEndlessLine(text: string): boolean {
  let start = 0;
  while (text.length - start > MAX_LINE_LENGTH) {
    const part = text.slice(start, start + MAX_LINE_LENGTH + 1);
    const lastBreak = Math.max(part.lastIndexOf("\n"), part.lastIndexOf("\r"));
    if (lastBreak === -1) return true;
    start += lastBreak + 1;
  }
  return false;
}

/** The most bytes that a text may have, so that a file that is too large need not be read. */
function getMaxSize({ kind }: FileLoader, maxLength: number): number {
  if (kind === "binary") return maxLength;
  // A character takes up to three bytes for each code unit, and a byte-order mark three more.
  if (kind === "text") return 3 * maxLength + 3;
  return Number.POSITIVE_INFINITY;
}
