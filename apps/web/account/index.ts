export { accountRoute } from "./account-route.ts";
export { PersonalDetailsDialog } from "./personal-details/personal-details-dialog.tsx";
export { PersonalDetailsFields } from "./personal-details/personal-details-fields.tsx";
export { usePersonalDetails } from "./personal-details/use-personal-details.ts";
