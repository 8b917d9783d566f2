import { unzipSync } from "fflate";
import { FileLoadError } from "../loading/file-load-error.ts";

/** In bytes, for all files of a document together. */
const MAX_XML_LENGTH = 2 ** 26;

/** How many tags and attributes can be parsed: each takes some hundred bytes of memory. */
const MAX_MARKUP = 2_000_000;

const LESS_THAN = "<".charCodeAt(0);
const EQUALS = "=".charCodeAt(0);

/**
 * Takes XML files out of a ZIP archive. A small archive can hold more than there is memory for, and
 * the page would die of it; no document that a person wrote comes near these limits.
 */
export function unpackXml(
  archive: ArrayBuffer,
  isWanted: (name: string) => boolean,
): Record<string, Uint8Array<ArrayBuffer>> {
  let room = MAX_XML_LENGTH;
  const files = unzipSync(new Uint8Array(archive), {
    // What is unpacked never gets longer than the archive says here.
    filter({ name, originalSize }) {
      if (!isWanted(name)) return false;
      room -= originalSize;
      if (room < 0) throw new FileLoadError("text-too-large");
      return true;
    },
  });
  let markup = 0;
  for (const bytes of Object.values(files)) {
    for (const byte of bytes) if (byte === LESS_THAN || byte === EQUALS) markup++;
  }
  if (markup > MAX_MARKUP) throw new FileLoadError("text-too-large");
  return files;
}
