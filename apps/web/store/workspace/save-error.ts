import { isRecord } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { getErrorStatus } from "../backend/api-error.ts";

/** Says why the backend refused a save, where the user can do something about it; else null. */
export function getSaveErrorMessage(error: unknown): string | null {
  // An answer that was no JSON has its status beside that of the failed reading.
  const original = isRecord(error) && "originalStatus" in error ? error.originalStatus : null;
  const status = original ?? getErrorStatus(error);
  if (status === 507) {
    return t("The disk is full or cannot be written to. Make room, then save again.");
  }
  if (status !== 413) return null;
  return t(
    "This workspace is too large to save. Try shortening the regex, reducing the test input, or removing some unit tests.",
  );
}
