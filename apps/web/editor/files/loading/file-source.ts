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

/**
 * In bytes. The browser takes each answer of the shell as one message, and one message takes much
 * longer than its pieces do when some are on their way at the same time.
 */
const PART_LENGTH = 2 ** 18;
const PARALLEL_PARTS = 8;

/** Takes the file that the shell opened a tab with. */
export function createUrlFileSource({ url, ...file }: FileImportMetadata): FileSource {
  return {
    ...file,
    async read(signal, maxBytes = file.size) {
      const parts: Blob[] = [];
      let nextStart = 0;
      const readParts = async () => {
        while (nextStart < maxBytes) {
          const start = nextStart;
          nextStart += PART_LENGTH;
          const end = Math.min(nextStart, maxBytes);
          parts[start / PART_LENGTH] = await readPart(url, start, end, signal);
        }
      };
      await Promise.all(Array.from({ length: PARALLEL_PARTS }, readParts)).catch((error) => {
        nextStart = maxBytes;
        throw error;
      });
      return joinParts(parts);
    },
  };
}

async function readPart(url: string, start: number, end: number, signal: AbortSignal) {
  const response = await fetch(url, { signal, headers: { range: `bytes=${start}-${end - 1}` } });
  if (!response.ok) throw new Error(`The file was answered with status ${response.status}.`);
  return response.blob();
}

/** The file may have become shorter: what is asked for behind its end is answered with all of it. */
function joinParts(parts: Blob[]): Blob {
  const last = parts.findIndex(({ size }) => size < PART_LENGTH);
  return new Blob(last === -1 ? parts : parts.slice(0, last + 1));
}
