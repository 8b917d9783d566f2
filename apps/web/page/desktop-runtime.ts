import type { DesktopRuntime } from "@sievelab/schemas";

declare global {
  interface Window {
    /** Put there by the shell before the page's own scripts run. */
    desktopRuntime?: DesktopRuntime;
  }
}

/** The page's way to the shell. */
export function getDesktopRuntime(): DesktopRuntime {
  const { desktopRuntime } = window;
  if (!desktopRuntime) throw new Error("The desktop preload did not initialize.");
  return desktopRuntime;
}
