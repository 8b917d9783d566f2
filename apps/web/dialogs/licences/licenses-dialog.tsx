import { licensesDialogHandle } from "../../connections/index.ts";
import { LazyPayloadDialog } from "../../ui/index.ts";

const loadPopup = async () => (await import("./licenses-dialog-popup.tsx")).LicensesDialogPopup;

/** Holds the licences of what the application is made of. For pages of either kind. */
export function LicensesDialog() {
  return (
    <LazyPayloadDialog
      handle={licensesDialogHandle}
      loadPopup={loadPopup}
      getPopupProps={() => ({})}
    />
  );
}
