import type { FileLoadErrorCode } from "../loading/file-load-error.ts";

/** Asks a worker for the text of a document. */
export interface DocumentLoadRequest {
  file: Blob;
  /** In UTF-16 code units. */
  maxLength: number;
}

/** The one answer to a request. */
export type DocumentLoadReply =
  { error: null; text: string } | { error: FileLoadErrorCode; text: null };
