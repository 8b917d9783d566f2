import { decodeText } from "./decode-text.ts";
import type { FileLoader } from "./file-loader.ts";
import { LimitedText } from "./limited-text.ts";

/** Reads a file piece by piece, so that the page can do other things and stop it in between. */
async function* readBytes(file: Blob, signal: AbortSignal) {
  for await (const bytes of file.stream()) {
    signal.throwIfAborted();
    yield bytes;
  }
}

export const textFileLoader: FileLoader = {
  kind: "text",
  load: (file, { maxLength, signal }) => decodeText(() => readBytes(file, signal), maxLength),
};

/** As many bytes as one call may take as arguments. */
const CALL_LENGTH = 2 ** 15;

/** Shows every byte as the character with its number. */
export const binaryFileLoader: FileLoader = {
  kind: "binary",
  async load(file, { maxLength, signal }) {
    const text = new LimitedText(maxLength);
    for await (const bytes of readBytes(file, signal)) {
      for (let start = 0; start < bytes.length; start += CALL_LENGTH) {
        text.add(String.fromCharCode(...bytes.subarray(start, start + CALL_LENGTH)));
      }
    }
    return text.toString();
  },
};
