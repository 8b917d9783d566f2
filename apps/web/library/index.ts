export { libraryRoute } from "./library-route.ts";
export { PublishDialog, publishDialogHandle } from "./publishing/publish-dialog.tsx";
