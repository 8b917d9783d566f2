import { version } from "../package.json";

/** The version of the application, as people read it. */
export const VERSION_TEXT = `v${version}`;

/** When the pages were built; when they were loaded while nothing has been built. */
export const BUILD_TIME = new Date(import.meta.env.SIEVELAB_BUILD_TIME ?? Date.now());
