import { basename } from "node:path";
import { getErrorMessage } from "@sievelab/shared";
import { t } from "@sievelab/translations";

type Sentence = () => string;

const isGone: Sentence = () => t("This file no longer exists.");
const isFull: Sentence = () => t("The disk is full. Free some space and try again.");
const isFullOrFaulty: Sentence = () =>
  t("The disk is full or cannot be written to. Make room, then save again.");
const isSilent: Sentence = () =>
  t("The disk does not answer. Check that it is connected, then try again.");
const isBadName: Sentence = () => t("This disk does not take this file name. Choose another one.");
const isUnreadable: Sentence = () => t("You may not read this file.");
const isUnwritable: Sentence = () => t("You may not write to this folder or file.");
const isFolderGone: Sentence = () => t("This folder no longer exists.");

/** What the system's codes mean for whoever waits for a file. */
const REASONS: Readonly<Record<string, Sentence>> = {
  ENOENT: isGone,
  ENOTDIR: isGone,
  EACCES: isUnreadable,
  EPERM: isUnreadable,
  EISDIR: () => t("This path does not point to a regular file."),
  ELOOP: () => t("This link only leads back to itself."),
  EROFS: () => t("This folder is on a disk that can only be read."),
  ENOSPC: isFull,
  EDQUOT: isFull,
  ENAMETOOLONG: isBadName,
  EINVAL: isBadName,
  EILSEQ: isBadName,
  EIO: isSilent,
  ENXIO: isSilent,
  ENODEV: isSilent,
  ESTALE: isSilent,
  ENOTCONN: isSilent,
  EHOSTDOWN: isSilent,
  EREMOTEIO: isSilent,
  ETIMEDOUT: isSilent,
  SQLITE_FULL: isFull,
  SQLITE_IOERR: isFullOrFaulty,
  SQLITE_CANTOPEN: isFullOrFaulty,
  SQLITE_READONLY: isUnwritable,
};

/** Codes that mean something else when a file is written. */
const WRITE_REASONS: Readonly<Record<string, Sentence>> = {
  ENOENT: isFolderGone,
  ENOTDIR: isFolderGone,
  EACCES: isUnwritable,
  EPERM: isUnwritable,
};

/** The code of the system or the database, such as "ENOSPC"; null for an error with words of its own. */
function getSystemCode(error: unknown): string | null {
  const isFromSystem = error instanceof Error && "errno" in error && "code" in error;
  return isFromSystem ? String(error.code) : null;
}

/** Says in a sentence what the system or the database means; null for an error with words of its own. */
export function explainSystemError(error: unknown): string | null {
  const code = getSystemCode(error);
  return code && (REASONS[code]?.() ?? t("Please try again in a moment."));
}

/** The text of anything that was thrown, for whoever uses the program. */
export function explainError(error: unknown): string {
  return explainSystemError(error) ?? getErrorMessage(error);
}

export function explainUnopenedFile(path: string, error: unknown): string {
  return t("Could not open {1}. {2}", basename(path), explainError(error));
}

/** Runs a write; when it fails, the error says so in a sentence in place of the system's words. */
export async function explainWriteErrors<Result>(write: () => Promise<Result>): Promise<Result> {
  try {
    return await write();
  } catch (error) {
    const explanation = WRITE_REASONS[getSystemCode(error) ?? ""]?.() ?? explainError(error);
    throw new Error(explanation, { cause: error });
  }
}
