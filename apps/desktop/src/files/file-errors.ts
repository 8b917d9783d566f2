import { basename } from "node:path";
import { getErrorMessage } from "@sievelab/shared";
import { t } from "@sievelab/translations";

type Explanations = ReadonlyMap<string, () => string>;

const WRITE_ERRORS: Explanations = new Map([
  ["ENOSPC", () => t("The disk is full. Free some space and try again.")],
  ["EDQUOT", () => t("The disk is full. Free some space and try again.")],
  ["EACCES", () => t("You may not write to this folder or file.")],
  ["EPERM", () => t("You may not write to this folder or file.")],
  ["EROFS", () => t("This folder is on a disk that can only be read.")],
]);

const READ_ERRORS: Explanations = new Map([
  ["ENOENT", () => t("This file no longer exists.")],
  ["ENOTDIR", () => t("This file no longer exists.")],
  ["EACCES", () => t("You may not read this file.")],
  ["ELOOP", () => t("This link only leads back to itself.")],
]);

/** A sentence for what the user can put right; null for every other failure. */
function explain(error: unknown, explanations: Explanations): string | null {
  const code = error instanceof Error && "code" in error ? String(error.code) : "";
  return explanations.get(code)?.() ?? null;
}

function explainReadError(error: unknown): string {
  return explain(error, READ_ERRORS) ?? getErrorMessage(error);
}

export function explainUnopenedFile(path: string, error: unknown): string {
  return t("Could not open {1}. {2}", basename(path), explainReadError(error));
}

/** Runs a write; what the user can put right fails with a sentence in place of the system's code. */
export async function explainWriteErrors<Result>(write: () => Promise<Result>): Promise<Result> {
  try {
    return await write();
  } catch (error) {
    const explanation = explain(error, WRITE_ERRORS);
    throw explanation ? new Error(explanation, { cause: error }) : error;
  }
}
