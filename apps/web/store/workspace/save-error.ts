import { isRecord } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { isUpstreamLocal } from "../../page/index.ts";
import { getErrorStatus } from "../backend/api-error.ts";

/** Says why the backend refused a save, where the user can do something about it; else null. */
export function getSaveErrorMessage(error: unknown): string | null {
  // An answer that was no JSON has its status beside that of the failed reading.
  const answered = isRecord(error) && "originalStatus" in error ? error.originalStatus : null;
  const status = typeof answered === "number" ? answered : getErrorStatus(error);
  switch (status) {
    case 401:
      return t("Your session has ended. Sign in again to go on.");
    case 413:
      return t(
        "This workspace is too large to save. Try shortening the regex, reducing the test input, or removing some unit tests.",
      );
    case 501:
      return t(
        "The server is older than this SieveLab and cannot keep this workspace. Ask whoever runs it to update it.",
      );
    case 507:
      if (!isUpstreamLocal()) break;
      return t("The disk is full or cannot be written to. Make room, then save again.");
  }
  // A page in place of an answer comes from what stands between, such as the sign-in of a Wi-Fi.
  if (status < 400 || [502, 503, 504].includes(status)) {
    return t(
      "The server cannot be reached. Your text is kept, and you can save it by “{1}”.",
      t("Save to file…"),
    );
  }
  if (status < 500) return null;
  return t(
    "The server cannot save anything now. Your text is kept, and you can save it by “{1}”.",
    t("Save to file…"),
  );
}
