import type { FileImportMetadata } from "@sievelab/schemas";

/** A file to load, wherever it lies. */
export interface FileSource {
  name: string;
  /** In bytes. */
  size: number;
  /** The content type, "" when unknown. */
  type: string;
  /** Gives the whole file, or no more than its first `maxBytes` bytes. */
  read: (signal: AbortSignal, maxBytes?: number) => Promise<Blob>;
}

/** Takes the files of a picker or a drop. */
export function toFileSources(files: Iterable<File> | null | undefined): FileSource[] {
  return Array.from(files ?? [], (file) => ({
    name: file.name,
    size: file.size,
    type: file.type,
    read: async (_signal, maxBytes) => file.slice(0, maxBytes),
  }));
}

/** In bytes. The shell holds every answer in memory until it is sent. */
const MAX_ANSWER_LENGTH = 2 ** 26;

/** Takes the file that the shell opened a tab with. */
export function createUrlFileSource({ url, ...file }: FileImportMetadata): FileSource {
  return {
    ...file,
    async read(signal, maxBytes = file.size) {
      const parts: Blob[] = [];
      for (let start = 0; start < maxBytes; start += MAX_ANSWER_LENGTH) {
        const end = Math.min(start + MAX_ANSWER_LENGTH, maxBytes);
        const response = await fetch(url, {
          signal,
          headers: { range: `bytes=${start}-${end - 1}` },
        });
        if (!response.ok) throw new Error(`The file was answered with status ${response.status}.`);
        parts.push(await response.blob());
      }
      return new Blob(parts);
    },
  };
}
