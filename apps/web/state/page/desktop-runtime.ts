import type { DesktopRuntime } from "@sievelab/schemas";
import type { SettingsAction } from "../settings/settings-channel.ts";
import type { SettingsState } from "../settings/settings-slice.ts";

type PageRuntime = DesktopRuntime<SettingsState, SettingsAction>;

declare global {
  interface Window {
    /** Put there by the shell before the page's own scripts run. */
    desktopRuntime?: PageRuntime;
  }
}

/** The page's way to the shell. */
export function getDesktopRuntime(): PageRuntime {
  const { desktopRuntime } = window;
  if (!desktopRuntime) throw new Error("The desktop preload did not initialize.");
  return desktopRuntime;
}
