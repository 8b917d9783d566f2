import { unzipSync } from "fflate";
import { FileLoadError } from "../loading/file-load-error.ts";

/** In bytes, for all files of a document together. */
const MAX_XML_LENGTH = 2 ** 26;

/**
 * Takes XML files out of a ZIP archive. A small archive can hold more than there is memory for, and
 * the page would die of it; no document that a person wrote comes near this limit.
 */
export function unpackXml(
  archive: ArrayBuffer,
  isWanted: (name: string) => boolean,
): Record<string, Uint8Array<ArrayBuffer>> {
  let room = MAX_XML_LENGTH;
  return unzipSync(new Uint8Array(archive), {
    // What is unpacked never gets longer than the archive says here.
    filter({ name, originalSize }) {
      if (!isWanted(name)) return false;
      room -= originalSize;
      if (room < 0) throw new FileLoadError("text-too-large");
      return true;
    },
  });
}
