export { GlobalDialogs } from "./global-dialogs.tsx";
export { LicensesDialog } from "./licences/licenses-dialog.tsx";
export { RouteErrorPage } from "./route-error/route-error-page.tsx";
