import { t } from "@sievelab/translations";
import { getDesktopRuntime } from "./desktop-runtime.ts";
import { showToast } from "./toasts.ts";

/** Says what keeps changes from the disk for as long as it does, and when they are on it after all. */
export function tellOfSaving(): () => void {
  const notice = { id: "saving" };
  return getDesktopRuntime().onSaving((problem) => {
    if (problem === null)
      showToast(t("Everything is saved again."), { ...notice, type: "success" });
    else showToast(problem, { ...notice, type: "error", timeout: 0 });
  });
}
