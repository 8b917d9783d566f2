import { isNewerContent, renewContent } from "@sievelab/schemas";
import { isRecord } from "@sievelab/shared";
import { t } from "@sievelab/translations";

/** Gives a stored workspace as this version has it, still to be checked. One of a newer version stays shut. */
export function openContent(stored: unknown): unknown {
  if (!isRecord(stored)) return undefined;
  if (isNewerContent(stored)) {
    throw new Error(
      t("This workspace was saved by a newer version of SieveLab. Update SieveLab to open it."),
    );
  }
  return renewContent(stored);
}
