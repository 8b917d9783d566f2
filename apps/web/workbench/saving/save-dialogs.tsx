/*
 * Mounts the dialogs for choosing a destination and for following a save. Commands open them from
 * outside React through the shared handles, and their popups are fetched by dynamic imports.
 */
import { LazyDialog } from "../../ui/index.ts";
import { cloudSaveDialogHandle, saveDestinationDialogHandle } from "./save-commands.ts";

const loadDestination = async () =>
  (await import("./save-destination-popup.tsx")).SaveDestinationPopup;
const loadCloudSave = async () => (await import("./cloud-save-popup.tsx")).CloudSavePopup;

/** What saving may have to ask or tell. */
export function SaveDialogs() {
  return (
    <>
      <LazyDialog handle={saveDestinationDialogHandle} loadPopup={loadDestination} />
      <LazyDialog handle={cloudSaveDialogHandle} loadPopup={loadCloudSave} />
    </>
  );
}
