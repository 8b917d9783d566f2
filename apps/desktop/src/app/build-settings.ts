/*
 * What the build of a package sets; it puts the values in place of these variables. Without them the
 * application neither renews itself nor tells anybody of its failures.
 */

/** The address of the record that names the newest version, and the key that signs it. */
export const UPDATE_FEED = process.env.SIEVELAB_UPDATE_FEED ?? "";
export const UPDATE_KEY = process.env.SIEVELAB_UPDATE_KEY ?? "";

/** The address that takes reports of failures; a user part in it is the key that they are sent with. */
export const CRASH_REPORT_ADDRESS = process.env.SIEVELAB_CRASH_REPORTS ?? "";
