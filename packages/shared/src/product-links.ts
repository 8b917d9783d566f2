/** The start page of the documentation. */
export const DOCS_HOME_URL = "https://docs.sievelab.example/";

/** Opens a new mail to the makers. */
export const FEEDBACK_MAIL_URL = "mailto:feedback@sievelab.example";
