import type { HostPage, UnwrittenFiles } from "@sievelab/desktop-host";
import { getErrorMessage } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { explainSystemError } from "../files/file-errors.ts";

/**
 * Has the page in front say that changes cannot be saved, once for all of them, and that they are after
 * all. The page that said the first takes it back, wherever the user is by then.
 */
export function tellOfSaving(
  unwritten: UnwrittenFiles,
  getForeground: () => HostPage | null,
): void {
  let told: HostPage | null = null;
  unwritten.on("failed", ({ error }) => {
    const reason = explainSystemError(error);
    const problem = reason
      ? `${t("The newest changes cannot be saved.")} ${reason}`
      : getErrorMessage(error);
    told = getForeground();
    told?.send("desktop:saving", problem);
  });
  unwritten.on("written", () => {
    for (const page of new Set([told, getForeground()])) page?.send("desktop:saving", null);
    told = null;
  });
}
