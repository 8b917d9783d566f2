import { Gunzip } from "fflate";
import { decodeText } from "../loading/decode-text.ts";
import { FileLoadError } from "../loading/file-load-error.ts";

/** In bytes. */
const SLICE_LENGTH = 65_536;

/** A header of 10 bytes, and 8 bytes that check the content. */
const MIN_LENGTH = 18;

/** Reads the text in a gzip file; an endless one is unpacked no further than the text may go. */
export function readGzipText(file: Blob, maxLength: number): Promise<string> {
  return decodeText(() => unpackGzip(file), maxLength);
}

async function* unpackGzip(file: Blob) {
  const unpacked: Uint8Array<ArrayBuffer>[] = [];
  let memberLength = 0;
  const gunzip = new Gunzip((chunk) => {
    memberLength += chunk.length;
    unpacked.push(chunk);
  });
  // A file may hold several members, one behind the other.
  gunzip.onmember = () => {
    memberLength = 0;
  };
  let start = 0;
  let slice: ArrayBuffer;
  do {
    slice = await file.slice(start, start + SLICE_LENGTH).arrayBuffer();
    start += SLICE_LENGTH;
    gunzip.push(new Uint8Array(slice), start >= file.size);
    yield* unpacked.splice(0);
  } while (start < file.size);
  // A file that was cut can end well for the decompressor, but not with the length of its content.
  if (file.size < MIN_LENGTH) throw new FileLoadError("invalid-file");
  const end = new DataView(await file.slice(-4).arrayBuffer());
  if (end.getUint32(0, true) !== memberLength % 2 ** 32) throw new FileLoadError("invalid-file");
}
