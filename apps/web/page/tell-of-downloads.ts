import { t } from "@sievelab/translations";
import { getDesktopRuntime } from "./desktop-runtime.ts";
import { showToast } from "./toasts.ts";

/** Says where each file went that the page had the browser save, or that it could not be saved. */
export function tellOfDownloads(): () => void {
  return getDesktopRuntime().onDownloaded((place) => {
    if (place) showToast(t("Saved to {1} as {2}", place.folder, place.name), { type: "success" });
    else {
      const message = t("The disk is full or cannot be written to. Make room, then save again.");
      showToast(message, { type: "error" });
    }
  });
}
