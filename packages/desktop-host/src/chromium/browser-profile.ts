import { readFileSync, readlinkSync, rmSync, writeFileSync } from "node:fs";
import { hostname } from "node:os";
import { join } from "node:path";

/** Puts right, before the browser starts, what it would stumble over in its folder. */
export function prepareProfile(folder: string): void {
  removeForeignLock(folder);
  forgetZoom(join(folder, "Default/Preferences"));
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

/** The browser's own zoom magnifies the whole window, and nothing in the application sets it back. */
function forgetZoom(path: string): void {
  try {
    const preferences = JSON.parse(readFileSync(path, "utf8"));
    if (!preferences.partition?.per_host_zoom_levels) return;
    delete preferences.partition.per_host_zoom_levels;
    writeFileSync(path, JSON.stringify(preferences));
  } catch {
    // The browser makes new ones when there are none, or damaged ones.
  }
}
