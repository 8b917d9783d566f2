import { personalDetailsDialogHandle } from "../../connections/index.ts";
import { LazyDialog } from "../../ui/index.ts";

const load = async () => (await import("./personal-details-popup.tsx")).PersonalDetailsPopup;

/** Opened by its handle, from the menu of any saved workspace. */
export function PersonalDetailsDialog() {
  return <LazyDialog handle={personalDetailsDialogHandle} loadPopup={load} />;
}
