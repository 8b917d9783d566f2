import { t } from "@sievelab/translations";
import { getDesktopRuntime } from "./desktop-runtime.ts";
import { showToast } from "./toasts.ts";

/** Says where each file went that the page had the browser save. */
export function tellOfDownloads(): () => void {
  return getDesktopRuntime().onDownloaded(({ folder, name }) =>
    showToast(t("Saved to {1} as {2}", folder, name), { type: "success" }),
  );
}
