import { readFileSync, readlinkSync, rmSync } from "node:fs";
import { hostname } from "node:os";
import { join } from "node:path";
import { replaceFileNow } from "../system/replace-file.ts";

/** Puts right, before the browser starts, what it would stumble over in its folder. */
export function prepareProfile(folder: string): void {
  removeForeignLock(folder);
  setPreferences(join(folder, "Default"));
}

/**
 * The browser refuses a folder that another computer seems to use. The application lets only one of
 * its starts in, so that computer is this one under an earlier name.
 */
function removeForeignLock(folder: string): void {
  const lock = join(folder, "SingletonLock");
  try {
    if (readlinkSync(lock).startsWith(`${hostname()}-`)) return;
  } catch {
    return;
  }
  for (const name of ["Lock", "Cookie", "Socket"]) {
    rmSync(join(folder, `Singleton${name}`), { force: true });
  }
}

function setPreferences(folder: string): void {
  const path = join(folder, "Preferences");
  const preferences = readPreferences(path);
  // The browser's own zoom magnifies the whole window, and nothing in the application sets it back.
  delete preferences.partition?.per_host_zoom_levels;
  // The browser's own word of a download is an empty box in the window's corner.
  preferences.download_bubble = { ...preferences.download_bubble, partial_view_enabled: false };
  // Nor does it need to know passwords of documents, or to propose what was once typed in a dialog.
  preferences.credentials_enable_service = false;
  preferences.autofill = { ...preferences.autofill, profile_enabled: false };
  replaceFileNow(path, JSON.stringify(preferences));
}

interface Preferences {
  partition?: { per_host_zoom_levels?: unknown };
  download_bubble?: object;
  credentials_enable_service?: boolean;
  autofill?: object;
}

/** None when there is no file yet, or a damaged one. */
function readPreferences(path: string): Preferences {
  try {
    return Object(JSON.parse(readFileSync(path, "utf8")));
  } catch {
    return {};
  }
}
