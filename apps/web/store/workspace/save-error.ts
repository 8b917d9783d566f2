import { isRecord } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { getErrorStatus } from "../backend/api-error.ts";

/** Says why the backend refused a save, where the user can do something about it; else null. */
export function getSaveErrorMessage(error: unknown): string | null {
  // An answer that was no JSON has its status beside that of the failed reading.
  const status = isRecord(error) && "originalStatus" in error ? error.originalStatus : null;
  switch (status ?? getErrorStatus(error)) {
    case 413:
      return t(
        "This workspace is too large to save. Try shortening the regex, reducing the test input, or removing some unit tests.",
      );
    case 501:
      return t(
        "The server is older than this SieveLab and cannot keep this workspace. Ask whoever runs it to update it.",
      );
    case 507:
      return t("The disk is full or cannot be written to. Make room, then save again.");
    default:
      return null;
  }
}
