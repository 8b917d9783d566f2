import { constants } from "node:fs";
import { type FileHandle, open } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import type { SessionRequest } from "../desktop-host.ts";
import { getContentType } from "./content-types.ts";

const CHUNK_LENGTH = 256 * 1024;

/** Reads a `file:` address as if a server gave it: with its type, its length and the asked range. */
export async function fetchFile(url: string, options: SessionRequest): Promise<Response> {
  const method = options.method ?? "GET";
  if (method !== "GET" && method !== "HEAD") throw new TypeError("A file can only be read.");
  options.signal?.throwIfAborted();
  const path = fileURLToPath(url);
  // Non-blocking, so that a named pipe does not hold up the opening.
  const file = await open(path, constants.O_RDONLY | constants.O_NONBLOCK);
  try {
    const stats = await file.stat();
    if (!stats.isFile()) throw new Error(`${path} is not a regular file.`);
    const range = readRange(new Headers(options.headers).get("range"), stats.size);
    const { start, end } = range ?? { start: 0, end: stats.size };
    const headers = new Headers({
      "accept-ranges": "bytes",
      "content-length": String(end - start),
      "content-type": getContentType(path),
    });
    if (range) headers.set("content-range", `bytes ${start}-${end - 1}/${stats.size}`);
    const init = { status: range ? 206 : 200, headers };
    if (method === "HEAD" || start === end) {
      await file.close();
      return new Response(null, init);
    }
    return new Response(streamFile(file, start, end, options.signal), init);
  } catch (error) {
    await file.close();
    throw error;
  }
}

/**
 * The part of a file that a Range header asks for, in bytes, `end` excluded. Null asks for the whole
 * file: there is no such header, it names several ranges, or it starts behind the file's end.
 */
function readRange(header: string | null, size: number): { start: number; end: number } | null {
  const match = /^bytes=(\d*)-(\d*)$/.exec(header ?? "");
  if (!match || (!match[1] && !match[2])) return null;
  const [first, last] = [match[1], match[2]];
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(size, Number(last) + 1) : size;
  return start < end ? { start, end } : null;
}

/** Closes the file when all is read, when the reader gives up and when reading fails. */
function streamFile(
  file: FileHandle,
  start: number,
  end: number,
  signal?: AbortSignal,
): ReadableStream<Uint8Array<ArrayBuffer>> {
  let position = start;
  return new ReadableStream({
    async pull(controller) {
      try {
        signal?.throwIfAborted();
        const chunk = new Uint8Array(Math.min(CHUNK_LENGTH, end - position));
        const { bytesRead } = await file.read(chunk, 0, chunk.length, position);
        position += bytesRead;
        if (bytesRead) controller.enqueue(chunk.subarray(0, bytesRead));
        if (!bytesRead || position >= end) {
          controller.close();
          await file.close();
        }
      } catch (error) {
        controller.error(error);
        await file.close();
      }
    },
    cancel: () => file.close(),
  });
}
