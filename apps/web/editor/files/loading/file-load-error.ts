/**
 * The longest text that an editor may get from files, in UTF-16 code units: as long as a string of
 * the browser can be.
 */
export const MAX_EDITOR_TEXT_LENGTH = 2 ** 29 - 24;

/** Why a file gives no text: damaged, locked, without any text, or with more than an editor can take. */
export type FileLoadErrorCode =
  "invalid-file" | "locked" | "no-text" | "text-too-large" | "line-too-long";

/** A file that cannot be loaded, for a reason that the user can be told. */
export class FileLoadError extends Error {
  readonly code: FileLoadErrorCode;

  constructor(code: FileLoadErrorCode) {
    super(code);
    this.code = code;
  }
}

/** The user gave no password for a file. Nobody needs to be told. */
export class FileSkippedError extends Error {}
