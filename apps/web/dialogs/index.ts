export { GlobalDialogs } from "./global-dialogs.tsx";
export { LicensesDialog } from "./licences/licenses-dialog.tsx";
export { RouteError } from "./route-error/route-error.tsx";
