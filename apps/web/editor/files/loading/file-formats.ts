/*
 * Pairs each document loader with the content types and file extensions that stand for it, as a
 * plain table without logic of its own.
 */
import {
  docxFileLoader,
  gzipFileLoader,
  odtFileLoader,
  pdfFileLoader,
} from "./document-file-loaders.ts";
import type { FileLoader } from "./file-loader.ts";

interface FileFormat {
  loader: FileLoader;
  mimeTypes: readonly string[];
  /**
   * In lower case with the dot; a name like "A.DOCX" is expected to match too, so case has to be
   * levelled before comparing.
   */
  extensions: readonly string[];
}

/** The documents that can be told by what they are called. */
export const FILE_FORMATS: readonly FileFormat[] = [
  { loader: pdfFileLoader, mimeTypes: ["application/pdf"], extensions: [".pdf"] },
  {
    loader: docxFileLoader,
    mimeTypes: ["application/vnd.openxmlformats-officedocument.wordprocessingml.document"],
    extensions: [".docx"],
  },
  {
    loader: odtFileLoader,
    mimeTypes: ["application/vnd.oasis.opendocument.text"],
    extensions: [".odt"],
  },
  {
    loader: gzipFileLoader,
    mimeTypes: ["application/gzip", "application/x-gzip"],
    extensions: [".gz", ".gzip"],
  },
];
