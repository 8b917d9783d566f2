import { resolve } from "node:path";
import { fileURLToPath } from "node:url";
import { t } from "@sievelab/translations";
import type { AccountSession } from "../account/account-session.ts";
import type { WorkspaceFileDialogs } from "../files/workspace-file-dialogs.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";
import { edition } from "./edition.ts";

/** What can be opened by its name alone; menus and the jump list offer these. */
export const DESKTOP_ACTIONS = [
  { id: "new-tab", getLabel: () => t("New Tab"), accelerator: "CmdOrCtrl+T" },
  { id: "open-file", getLabel: () => t("Open File…"), accelerator: "CmdOrCtrl+O" },
  {
    id: "open-workspace",
    getLabel: () => t("Open Workspace…"),
    accelerator: "CmdOrCtrl+Shift+O",
  },
] as const;

/**
 * A request to open something. The address of a sign-in holds a secret that works once: launches
 * and argument lists never go into a log.
 */
export type DesktopLaunch =
  | { type: (typeof DESKTOP_ACTIONS)[number]["id"] }
  | { type: "file"; path: string }
  | { type: "sign-in"; url: URL }
  | { type: "link"; target: string };

/** The parts of the shell that open things. */
export interface DesktopServices {
  workspace: WorkspaceWindow;
  accounts: AccountSession;
  files: WorkspaceFileDialogs;
}

/** Reads a link of the edition's own scheme; null for every link that opens nothing. */
export function parseDesktopUrl(input: string): DesktopLaunch | null {
  if (!URL.canParse(input)) return null;
  const url = new URL(input);
  if (url.protocol !== `${edition.product.scheme}:`) return null;
  const isBare = ["", "/"].includes(url.pathname) && !url.username && !url.password;
  if (url.host === "auth" && isBare) return { type: "sign-in", url };
  const target = url.searchParams.get("url");
  return url.host === "open" && target !== null ? { type: "link", target } : null;
}

/**
 * Reads the arguments of a start. `skipApplication` leaves out a second argument that names the
 * application itself.
 */
export function getLaunchArguments(
  parameters: readonly string[],
  workingFolder: string,
  skipApplication: boolean,
): DesktopLaunch[] {
  return parameters
    .filter((parameter) => !parameter.startsWith("-"))
    .slice(skipApplication ? 2 : 1)
    .flatMap((parameter): DesktopLaunch | [] => {
      if (parameter.startsWith(`${edition.product.scheme}://`)) {
        return parseDesktopUrl(parameter) ?? [];
      }
      const action = DESKTOP_ACTIONS.find(({ id }) => id === parameter);
      if (action) return { type: action.id };
      // The desktop names files so that are opened with this program.
      if (parameter.startsWith("file://")) return readFileAddress(parameter);
      // A link that is meant for another program or edition opens nothing.
      if (/^[a-z][a-z0-9+.-]*:\/\//i.test(parameter)) return [];
      return { type: "file", path: resolve(workingFolder, parameter) };
    });
}

function readFileAddress(address: string): DesktopLaunch | [] {
  try {
    return { type: "file", path: fileURLToPath(address) };
  } catch {
    return [];
  }
}

export async function openDesktopLaunch(
  launch: DesktopLaunch,
  { workspace, accounts, files }: DesktopServices,
): Promise<void> {
  switch (launch.type) {
    case "new-tab":
      return workspace.newTab();
    case "open-file":
      return files.showOpenDialog("file");
    case "open-workspace":
      return files.showOpenDialog("workspace");
    case "file":
      return files.openPath(launch.path);
    case "sign-in":
      return accounts.finishSignIn(launch.url);
    case "link":
      return workspace.openLink(launch.target, null);
  }
}
