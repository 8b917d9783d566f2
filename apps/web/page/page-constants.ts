/** The element that a page draws itself into. */
export const APP_ROOT_SELECTOR = "#regex-app";

/** Where the local storage keeps the codes that delete workspaces saved without an account. */
export const DELETE_CODES_STORAGE_KEY = "sievelab-delete-codes";

/** An entry of the local storage that every page deletes when it starts. */
export const TEMP_STORAGE_KEY = "sievelab-temp";
