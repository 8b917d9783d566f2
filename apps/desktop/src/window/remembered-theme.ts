import { readFileSync } from "node:fs";
import { join } from "node:path";
import {
  type DesktopHost,
  type HostApplication,
  replaceFileNow,
  type ThemeSource,
} from "@sievelab/desktop-host";

const THEME_SOURCES: readonly ThemeSource[] = ["system", "light", "dark"];

function getThemePath({ folders }: HostApplication): string {
  return join(folders.userData, "theme");
}

/**
 * Starts with the theme that was chosen last. The pages, which own the setting, tell it only after
 * the window has been seen for a moment.
 */
export function restoreTheme({ application, theme }: DesktopHost): void {
  try {
    const saved = readFileSync(getThemePath(application), "utf8");
    const source = THEME_SOURCES.find((known) => known === saved);
    if (source) theme.setSource(source);
  } catch {
    // Nothing was chosen yet.
  }
}

export function rememberTheme({ application, theme, unwritten }: DesktopHost): void {
  unwritten.write(theme, () => replaceFileNow(getThemePath(application), theme.source));
}
