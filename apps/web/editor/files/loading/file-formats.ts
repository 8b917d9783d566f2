import type { DocumentLoadReply, DocumentLoadRequest } from "../documents/document-protocol.ts";
import { FileLoadError } from "./file-load-error.ts";
import type { FileLoader, FileLoaderKind } from "./file-loader.ts";
import { runInWorker } from "./run-in-worker.ts";

interface FileFormat {
  loader: FileLoader;
  mimeTypes: readonly string[];
  extensions: readonly string[];
}

/** The PDF reader is large: it is fetched with the first PDF file. */
export const pdfFileLoader: FileLoader = {
  kind: "pdf",
  async load(file, options) {
    const { extractPdfText } = await import("../pdf/extract-pdf-text.ts");
    return extractPdfText(file, options);
  },
};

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

export const gzipFileLoader = createDocumentLoader(
  "gzip",
  () =>
    new Worker(new URL("../documents/gzip-file-loader-worker.ts", import.meta.url), {
      type: "module",
    }),
);

/** The documents that can be told by what they are called. */
export const FILE_FORMATS: readonly FileFormat[] = [
  { loader: pdfFileLoader, mimeTypes: ["application/pdf"], extensions: [".pdf"] },
  {
    loader: createDocumentLoader(
      "docx",
      () =>
        new Worker(new URL("../documents/docx-file-loader-worker.ts", import.meta.url), {
          type: "module",
        }),
    ),
    mimeTypes: ["application/vnd.openxmlformats-officedocument.wordprocessingml.document"],
    extensions: [".docx"],
  },
  {
    loader: createDocumentLoader(
      "odt",
      () =>
        new Worker(new URL("../documents/odt-file-loader-worker.ts", import.meta.url), {
          type: "module",
        }),
    ),
    mimeTypes: ["application/vnd.oasis.opendocument.text"],
    extensions: [".odt"],
  },
  {
    loader: gzipFileLoader,
    mimeTypes: ["application/gzip", "application/x-gzip"],
    extensions: [".gz", ".gzip"],
  },
];
