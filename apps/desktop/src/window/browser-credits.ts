import { existsSync } from "node:fs";
import { join } from "node:path";
import type { DesktopHost } from "@sievelab/desktop-host";

/** Where Debian keeps the licences of a browser that came as a package of its own. */
const PACKAGE_LICENCES = "/usr/share/doc/chromium/copyright";

/** Opens the licences of the browser engine in the system's own program. */
export async function openChromiumCredits({ application, system }: DesktopHost): Promise<void> {
  const { folders, isPackaged, platform } = application;
  const installed = platform === "darwin" ? folders.resources : folders.executable;
  const folder = isPackaged ? installed : folders.application;
  const shipped = join(folder, "LICENSES.chromium.html");
  const problem = await system.openFile(existsSync(shipped) ? shipped : PACKAGE_LICENCES);
  if (problem) throw new Error(problem);
}
