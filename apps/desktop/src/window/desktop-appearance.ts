import { join } from "node:path";
import type { DesktopHost, HostWindow, ThemeSource } from "@sievelab/desktop-host";
import type { Theme } from "@sievelab/schemas";
import { edition } from "../app/edition.ts";
import { rememberTheme } from "./remembered-theme.ts";

/** The first build of Windows whose windows can have a frosted background. */
const WINDOWS_11_22H2_BUILD = 22621;

const TRANSPARENT = "#00000000";

/** Colours behind the views: `tint` for a frosted window, `symbol` for the buttons of Windows. */
const WINDOW_COLORS = {
  light: { tint: "#cce4e4e4", solid: "#e4e4e4", symbol: "#262626" },
  dark: { tint: "#d90b0b0b", solid: "#0b0b0b", symbol: "#dddddd" },
} as const;

/** The values of the theme setting. */
const THEME_SOURCES = new Map<unknown, ThemeSource>([
  ["auto", "system"],
  ["light", "light"],
  ["dark", "dark"],
]);

interface Appearance {
  theme: Theme;
  /** The window shows a translucent tint in place of a solid colour. */
  frosted: boolean;
}

/** Gives the window and its views the system's look, and follows the theme. */
export class DesktopAppearance {
  readonly #host: DesktopHost;
  readonly #getWindow: () => HostWindow | null;
  readonly #onThemeChange: (theme: Theme) => void;
  readonly #supportsAcrylic: boolean;
  #appearance: Appearance;

  constructor(
    host: DesktopHost,
    getWindow: () => HostWindow | null,
    onThemeChange: (theme: Theme) => void,
  ) {
    const { platform, systemVersion } = host.application;
    this.#host = host;
    this.#getWindow = getWindow;
    this.#onThemeChange = onThemeChange;
    this.#supportsAcrylic =
      platform === "win32" && Number(systemVersion.split(".")[2]) >= WINDOWS_11_22H2_BUILD;
    this.#appearance = this.#readAppearance();
    this.#updateDockIcon();
    host.theme.on("changed", () => this.#update());
  }

  get theme(): Theme {
    return this.#appearance.theme;
  }

  /** Makes the main window, still hidden. */
  createWindow(): HostWindow {
    const { isPackaged, platform } = this.#host.application;
    const { name, appId } = edition.product;
    const isTransparent = platform === "darwin" || this.#supportsAcrylic;
    const icon = this.#getIconPath();
    const window = this.#host.createWindow({
      title: name,
      icon,
      width: 1440,
      height: 900,
      minWidth: 800,
      minHeight: 500,
      backgroundColor: isTransparent ? TRANSPARENT : undefined,
      frame: {
        hiddenTitleBar: true,
        titleBarOverlay: platform === "win32",
        backgroundMaterial: this.#supportsAcrylic ? "acrylic" : "none",
        buttonPosition: { x: 14, y: 15 },
      },
    });
    if (platform === "win32" && isPackaged) {
      window.frame?.setApplicationDetails({ applicationId: appId, icon });
    }
    this.#apply(window);
    return window;
  }

  /** Fits the window's own buttons on Windows to the height of the shell page's header. */
  setTitleBarHeight(window: HostWindow, height: number): void {
    if (this.#host.application.platform === "win32") window.frame?.setTitleBarOverlay({ height });
  }

  /** Takes the theme of the user's settings; anything but "auto", "light" and "dark" is ignored. */
  applyPreference(preference: unknown): void {
    const source = THEME_SOURCES.get(preference);
    if (!source || source === this.#host.theme.source) return;
    this.#host.theme.setSource(source);
    rememberTheme(this.#host);
    this.#update();
  }

  #readAppearance(): Appearance {
    const { theme, application } = this.#host;
    const canFrost =
      application.platform === "darwin" || (this.#supportsAcrylic && !theme.prefersHighContrast);
    return {
      theme: theme.shouldUseDark ? "dark" : "light",
      frosted: canFrost && !theme.prefersReducedTransparency,
    };
  }

  #update(): void {
    const before = this.#appearance;
    this.#appearance = this.#readAppearance();
    const isNewTheme = this.theme !== before.theme;
    const window = this.#getWindow();
    if (window && (isNewTheme || this.#appearance.frosted !== before.frosted)) this.#apply(window);
    if (!isNewTheme) return;
    this.#updateDockIcon();
    this.#onThemeChange(this.theme);
  }

  #apply(window: HostWindow): void {
    const { theme, frosted } = this.#appearance;
    const { tint, solid, symbol } = WINDOW_COLORS[theme];
    const { platform } = this.#host.application;
    if (platform === "darwin") window.frame?.setVibrancy(frosted ? "popover" : null);
    if (platform === "win32") {
      window.frame?.setTitleBarOverlay({ color: TRANSPARENT, symbolColor: symbol });
    }
    window.setBackgroundColor(frosted ? tint : solid);
  }

  #updateDockIcon(): void {
    const { dock, folders } = this.#host.application;
    dock?.setIcon(join(folders.application, this.theme === "dark" ? "icon-dark.png" : "icon.png"));
  }

  #getIconPath(): string {
    const { folders, isPackaged, platform } = this.#host.application;
    if (platform !== "win32") return join(folders.application, "icon.png");
    return join(isPackaged ? folders.resources : folders.application, "windows.ico");
  }
}
