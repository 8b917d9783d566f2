import { join } from "node:path";
import type { DesktopHost } from "@sievelab/desktop-host";

/** Opens the licences of the browser engine in the system's own program. */
export async function openChromiumCredits({ application, system }: DesktopHost): Promise<void> {
  const { folders, isPackaged, platform } = application;
  const installed = platform === "darwin" ? folders.resources : folders.executable;
  const folder = isPackaged ? installed : folders.application;
  const problem = await system.openFile(join(folder, "LICENSES.chromium.html"));
  if (problem) throw new Error(problem);
}
