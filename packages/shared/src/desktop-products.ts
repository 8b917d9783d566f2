/** The origin of the backend server that the standard edition talks to. */
export const DEFAULT_UPSTREAM = "http://127.0.0.1:47474";

const APP_ID = "app.sievelab.desktop";

export interface DesktopProduct {
  /** The product's name as the user sees it. */
  name: string;
  /** The application id that the operating system knows it by. */
  appId: string;
  /** The scheme of links that open the application from outside, and of the sign-in's answer. */
  scheme: string;
  /** The backend's origin; null when the user connects the application to a server of their own. */
  upstream: string | null;
}

/** The editions that are built from this source. */
export const DESKTOP_PRODUCTS = {
  web: { name: "SieveLab", appId: APP_ID, scheme: "sievelab", upstream: DEFAULT_UPSTREAM },
  beta: {
    name: "SieveLab Beta",
    appId: `${APP_ID}.beta`,
    scheme: "sievelab-beta",
    upstream: "http://127.0.0.1:47475",
  },
  enterprise: {
    name: "SieveLab Enterprise",
    appId: `${APP_ID}.enterprise`,
    scheme: "sievelab-enterprise",
    upstream: null,
  },
} as const satisfies Record<string, DesktopProduct>;

export type DesktopEdition = keyof typeof DESKTOP_PRODUCTS;

export const DESKTOP_EDITIONS = Object.keys(DESKTOP_PRODUCTS) as DesktopEdition[];

/** The longest name that a user can give a tab, in UTF-16 code units. */
export const MAX_TAB_NAME_LENGTH = 80;

/** The frame name under which the shell page opens the window of its toolbar's tooltips. */
export const TOOLBAR_TOOLTIP_WINDOW = "svlb-toolbar-tooltip";

/** The longest wait for the browser's answer to a sign-in: 20 minutes. */
export const MAX_LOGIN_TIMEOUT_MS = 1_200_000;
