/** How a file becomes text; "binary" shows its bytes as characters. */
export type FileLoaderKind = "pdf" | "docx" | "odt" | "gzip" | "text" | "binary";

/** Counts pages from 1. */
export interface FileLoadProgress {
  current: number;
  total: number;
}

/** Whether a document needs a password, or the last one was wrong. */
export type PasswordReason = "required" | "incorrect";

export interface FileLoadOptions {
  /** The longest text that is wanted, in UTF-16 code units. */
  maxLength: number;
  signal: AbortSignal;
  onProgress: (progress: FileLoadProgress) => void;
  /** Gives null when the user has none. */
  requestPassword: (reason: PasswordReason) => Promise<string | null>;
}

/** Reads the text of one kind of file. */
export interface FileLoader {
  kind: FileLoaderKind;
  load: (file: Blob, options: FileLoadOptions) => Promise<string>;
}
