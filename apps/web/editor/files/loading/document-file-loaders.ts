import type { DocumentLoadReply, DocumentLoadRequest } from "../documents/document-protocol.ts";
import { FileLoadError } from "./file-load-error.ts";
import type { FileLoader, FileLoaderKind } from "./file-loader.ts";
import { runInWorker } from "./run-in-worker.ts";

/*
 * Each document is read in a worker of its own, so that neither its size nor its faults are the
 * page's. The readers are fetched with the first document of their kind.
 */

export const pdfFileLoader: FileLoader = {
  kind: "pdf",
  async load(file, options) {
    const { extractPdfText } = await import("../pdf/extract-pdf-text.ts");
    return extractPdfText(file, options);
  },
};

// The build only finds the program of a worker that is made just so.
export const docxFileLoader = createDocumentLoader(
  "docx",
  () =>
    new Worker(new URL("../documents/docx-file-loader-worker.ts", import.meta.url), {
      type: "module",
    }),
);

export const odtFileLoader = createDocumentLoader(
  "odt",
  () =>
    new Worker(new URL("../documents/odt-file-loader-worker.ts", import.meta.url), {
      type: "module",
    }),
);

export const gzipFileLoader = createDocumentLoader(
  "gzip",
  () =>
    new Worker(new URL("../documents/gzip-file-loader-worker.ts", import.meta.url), {
      type: "module",
    }),
);

function createDocumentLoader(kind: FileLoaderKind, createWorker: () => Worker): FileLoader {
  return {
    kind,
    load: (file, { maxLength, signal }) =>
      runInWorker(createWorker(), signal, async (worker) => {
        const reply = await requestText(worker, { file, maxLength });
        if (reply.error !== null) throw new FileLoadError(reply.error);
        return reply.text;
      }),
  };
}

function requestText(worker: Worker, request: DocumentLoadRequest): Promise<DocumentLoadReply> {
  return new Promise((resolve) => {
    worker.addEventListener("message", ({ data }: MessageEvent<DocumentLoadReply>) =>
      resolve(data),
    );
    worker.postMessage(request);
  });
}
