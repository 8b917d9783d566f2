import type { HostPage, UnwrittenFiles } from "@sievelab/desktop-host";
import { getErrorMessage } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { explainSystemError } from "../files/file-errors.ts";

/**
 * Has the page in front say what keeps changes from the disk, and that all of them are on it after all.
 * Pages that said the first take it back, wherever the user is by then.
 */
export function tellOfSaving(
  unwritten: UnwrittenFiles,
  getForeground: () => HostPage | null,
): void {
  const told = new Set<HostPage>();
  unwritten.on("failed", ({ error }) => {
    const reason = explainSystemError(error);
    const problem = reason
      ? `${t("The newest changes cannot be saved.")} ${reason}`
      : getErrorMessage(error);
    const page = getForeground();
    if (!page) return;
    page.send("desktop:saving", problem);
    told.add(page);
  });
  unwritten.on("written", () => {
    const page = getForeground();
    if (page) told.add(page);
    for (const listener of told) listener.send("desktop:saving", null);
    told.clear();
  });
}
