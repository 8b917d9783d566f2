import {
  getDocument,
  InvalidPDFException,
  PasswordResponses,
  type PDFDocumentProxy,
  type PDFPageProxy,
  PDFWorker,
  VerbosityLevel,
} from "pdfjs-dist";
import workerAddress from "pdfjs-dist/build/pdf.worker.min.mjs?url";
import type { TextContent, TextItem } from "pdfjs-dist/types/src/display/api";
import { FileLoadError, FileSkippedError } from "../loading/file-load-error.ts";
import type { FileLoadOptions } from "../loading/file-loader.ts";
import { LimitedText } from "../loading/limited-text.ts";
import { runInWorker } from "../loading/run-in-worker.ts";
import { CharacterMaps } from "./character-maps.ts";
import { createAccentComposer } from "./compose-accents.ts";
import { joinLine } from "./join-line.ts";

const PAGE_SEPARATOR = "\n\n";

/**
 * How long one page may take, in milliseconds. None that is meant to be read takes as long, but a
 * small file can hold a page of many millions of lines.
 */
const PAGE_LIMIT = 60_000;

/** A line that goes on and on is given in parts. */
const MAX_LINE_ITEMS = 10_000;

/** Gives the text of a PDF file, with a blank line between its pages. */
export async function extractPdfText(file: Blob, options: FileLoadOptions): Promise<string> {
  const data = new Uint8Array(await file.arrayBuffer());
  // Without a worker of its own the reader would go on in the page when its worker fails.
  const worker = new Worker(workerAddress, { type: "module" });
  const limit = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const onProgress: FileLoadOptions["onProgress"] = (progress) => {
    clearTimeout(timer);
    timer = setTimeout(() => limit.abort(new FileLoadError("text-too-large")), PAGE_LIMIT);
    options.onProgress(progress);
  };
  try {
    const signal = AbortSignal.any([options.signal, limit.signal]);
    return await runInWorker(worker, signal, async () => {
      const document = await openDocument(data, worker, options);
      return readPages(document, { ...options, onProgress });
    });
  } finally {
    clearTimeout(timer);
  }
}

function openDocument(
  data: Uint8Array,
  port: Worker,
  { requestPassword }: FileLoadOptions,
): Promise<PDFDocumentProxy> {
  const task = getDocument({
    data,
    worker: PDFWorker.create({ port }),
    BinaryDataFactory: CharacterMaps,
    useWorkerFetch: false,
    isEvalSupported: false,
    verbosity: VerbosityLevel.ERRORS,
  });
  return new Promise((resolve, reject) => {
    task.onPassword = async (submit: (password: string) => void, reason: number) => {
      try {
        const isWrong = reason === PasswordResponses.INCORRECT_PASSWORD;
        const password = await requestPassword(isWrong ? "incorrect" : "required");
        if (password === null) throw new FileSkippedError();
        submit(password);
      } catch (error) {
        reject(error);
      }
    };
    task.promise.then(resolve, (error) =>
      reject(error instanceof InvalidPDFException ? new FileLoadError("invalid-file") : error),
    );
  });
}

async function readPages(
  document: PDFDocumentProxy,
  { maxLength, onProgress }: FileLoadOptions,
): Promise<string> {
  const total = document.numPages;
  const compose = (await isMadeByTex(document)) ? createAccentComposer() : (text: string) => text;
  const text = new LimitedText(maxLength);
  let isEmpty = true;
  // Held back until there is a text that they can part.
  let separators = "";
  for (let current = 1; current <= total; current++) {
    onProgress({ current, total });
    for await (const piece of readPage(await document.getPage(current))) {
      if (!piece) continue;
      text.add(separators + compose(piece));
      separators = "";
      isEmpty = false;
    }
    if (current < total) separators += PAGE_SEPARATOR;
  }
  if (isEmpty) throw new FileLoadError("no-text");
  text.add(separators);
  return text.toString();
}

/** Others that write an accent before a letter mean an apostrophe. */
async function isMadeByTex(document: PDFDocumentProxy): Promise<boolean> {
  const { info } = await document.getMetadata();
  return /"(?:Creator|Producer)":"[^"]*(?:TeX|dvi)/.test(JSON.stringify(info));
}

/**
 * Gives the text of a page piece by piece: as a whole, its positions and fonts would take many times
 * the room of the text. The reader finds the spaces between words itself.
 */
async function* readPage(page: PDFPageProxy): AsyncGenerator<string> {
  const stream: ReadableStream<TextContent> = page.streamTextContent();
  let line: TextItem[] = [];
  for await (const { items } of stream) {
    let text = "";
    for (const item of items) {
      if (!("str" in item)) continue;
      line.push(item);
      if (!item.hasEOL && line.length < MAX_LINE_ITEMS) continue;
      text += joinLine(line) + (item.hasEOL ? "\n" : "");
      line = [];
    }
    yield text;
  }
  yield joinLine(line);
  page.cleanup();
}
