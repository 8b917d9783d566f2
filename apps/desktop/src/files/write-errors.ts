import { t } from "@sievelab/translations";

const EXPLANATIONS = new Map([
  ["ENOSPC", () => t("The disk is full. Free some space and try again.")],
  ["EDQUOT", () => t("The disk is full. Free some space and try again.")],
  ["EACCES", () => t("You may not write to this folder or file.")],
  ["EPERM", () => t("You may not write to this folder or file.")],
  ["EROFS", () => t("This folder is on a disk that can only be read.")],
]);

/** Runs a write; what the user can put right fails with a sentence in place of the system's code. */
export async function explainWriteErrors<Result>(write: () => Promise<Result>): Promise<Result> {
  try {
    return await write();
  } catch (error) {
    const code = error instanceof Error && "code" in error ? String(error.code) : "";
    const explain = EXPLANATIONS.get(code);
    throw explain ? new Error(explain(), { cause: error }) : error;
  }
}
