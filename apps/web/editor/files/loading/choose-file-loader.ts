import type { Settings } from "../../../store/index.ts";
import { detectEncoding } from "./decode-text.ts";
import { gzipFileLoader, pdfFileLoader } from "./document-file-loaders.ts";
import { FILE_FORMATS } from "./file-formats.ts";
import type { FileLoader, FileLoaderKind } from "./file-loader.ts";
import type { FileSource } from "./file-source.ts";
import { binaryFileLoader, textFileLoader } from "./plain-file-loaders.ts";

/** How many bytes tell what a file is. */
const HEAD_LENGTH = 512;

/** Whether a file is read as what it is, or its bytes are shown. */
export type FileLoadMode = Exclude<Settings["fileLoadingMode"], "ask">;

export interface FileLoaderChoice {
  /** Read for every file: an answer may have changed it. */
  getMode: () => Settings["fileLoadingMode"];
  /** Asks the user; null ends the batch. */
  requestMode: (fileName: string, kind: FileLoaderKind) => Promise<FileLoadMode | null>;
  /** Called for a file that holds no text, and of which only the bytes can be shown. */
  onNoText: (fileName: string) => void;
  signal: AbortSignal;
}

/** Finds out how a file is to be read; null when the user wants none of it. */
export async function chooseFileLoader(
  source: FileSource,
  { getMode, requestMode, onNoText, signal }: FileLoaderChoice,
): Promise<FileLoader | null> {
  const mode = getMode();
  if (mode === "binary") return binaryFileLoader;
  const head = source.size > 0 ? await source.read(signal, HEAD_LENGTH) : new Blob();
  const bytes = new Uint8Array(await head.arrayBuffer());
  const sniffed = sniffFileLoader(source, bytes);
  const loader = sniffed === binaryFileLoader && isPlainText(bytes) ? textFileLoader : sniffed;
  if (loader === binaryFileLoader) onNoText(source.name);
  if (loader === binaryFileLoader || mode === "automatic") return loader;
  const chosenMode = await requestMode(source.name, loader.kind);
  return chosenMode && (chosenMode === "automatic" ? loader : binaryFileLoader);
}

/** Tells what a file is from its first bytes, its type and its name, in the order of their worth. */
export function sniffFileLoader(
  { name, size, type }: Pick<FileSource, "name" | "size" | "type">,
  head: Uint8Array,
): FileLoader {
  if (startsWith(head, [0x25, 0x50, 0x44, 0x46, 0x2d])) return pdfFileLoader;
  if (startsWith(head, [0x1f, 0x8b, 0x08])) return gzipFileLoader;
  const lowerCaseName = name.toLowerCase();
  const format =
    FILE_FORMATS.find(({ mimeTypes }) => mimeTypes.includes(type)) ??
    FILE_FORMATS.find(({ extensions }) => extensions.some((end) => lowerCaseName.endsWith(end)));
  if (format) return format.loader;
  if (detectEncoding(head) !== "utf-8") return textFileLoader;
  if (head.includes(0)) return binaryFileLoader;
  if (type.startsWith("text/")) return textFileLoader;
  return isUtf8(head, head.length < size) ? textFileLoader : binaryFileLoader;
}

/** Whatever a text is encoded in, none of its bytes is one of the first control characters. */
function isPlainText(bytes: Uint8Array): boolean {
  return bytes.every((byte) => byte > 6);
}

function startsWith(bytes: Uint8Array, start: readonly number[]): boolean {
  return start.every((byte, index) => bytes[index] === byte);
}

/** `isCut` says that more follows, so that the last character may be incomplete. */
function isUtf8(bytes: Uint8Array, isCut: boolean): boolean {
  try {
    new TextDecoder("utf-8", { fatal: true }).decode(bytes, { stream: isCut });
    return true;
  } catch {
    return false;
  }
}
