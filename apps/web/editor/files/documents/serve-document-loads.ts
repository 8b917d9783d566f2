import { FileLoadError } from "../loading/file-load-error.ts";
import type { DocumentLoadReply, DocumentLoadRequest } from "./document-protocol.ts";

/** Makes a worker answer every request with the text that `readText` finds. */
export function serveDocumentLoads(
  readText: (file: Blob, maxLength: number) => Promise<string>,
): void {
  self.addEventListener("message", async ({ data }: MessageEvent<DocumentLoadRequest>) => {
    self.postMessage(await answer(() => readText(data.file, data.maxLength)));
  });
}

async function answer(readText: () => Promise<string>): Promise<DocumentLoadReply> {
  try {
    const text = await readText();
    return text ? { error: null, text } : { error: "no-text", text: null };
  } catch (error) {
    // Whatever else a reader stumbles over is the file's fault.
    return { error: error instanceof FileLoadError ? error.code : "invalid-file", text: null };
  }
}
