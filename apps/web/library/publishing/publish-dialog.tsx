import { Dialog } from "@base-ui/react/dialog";
import { LazyDialog } from "../../ui/index.ts";

/** Publishes the open workspace, or edits what its entry says. */
export const publishDialogHandle = Dialog.createHandle<object>();

const loadPopup = async () => (await import("./publish-popup.tsx")).PublishPopup;

/** Opened by its handle. Only for pages with a workspace. */
export function PublishDialog() {
  return <LazyDialog handle={publishDialogHandle} loadPopup={loadPopup} />;
}
