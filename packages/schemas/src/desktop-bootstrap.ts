import type { DesktopDraftMetadata } from "./desktop-draft.ts";
import type { DesktopTabModel, Theme } from "./desktop-tabs.ts";
import type { DesktopWorkspace } from "./desktop-workspace.ts";
import type { SessionUser } from "./session-user.ts";

/** How far a sign-in has come: waiting for the browser, or exchanging its code. */
export type SignInPhase = "browser" | "exchange" | null;

/** Who is signed in, as the shell tells every page. */
export interface AccountAccess {
  account: SessionUser | null;
  /** The backend answers the assistant's questions without an account too. */
  allowAnonymousAssistantUsage: boolean;
}

/** How an update of the application stands. */
export interface DesktopUpdateState {
  status: "idle" | "checking" | "available" | "downloading" | "downloaded" | "installing";
  /** The version on offer. */
  version: string | null;
  /** 0 to 100 while downloading. */
  percent: number | null;
  error: string | null;
}

/** No update is known. */
export const IDLE_UPDATE: DesktopUpdateState = {
  status: "idle",
  version: null,
  percent: null,
  error: null,
};

/** What a page learns from the shell before its own scripts run. */
export type DesktopBootstrap = {
  /** The origin of the backend server; null while there is none. */
  upstream: string | null;
  theme: Theme;
  /** Empty for every page but the shell page. */
  model: DesktopTabModel;
  signInPhase: SignInPhase;
  access: AccountAccess;
  update: DesktopUpdateState;
} & (
  | { role: "shell" }
  | { role: "workspace" }
  /** A page that the shell does not know. */
  | { role: "unowned" }
);

/** A file that a tab was opened with. */
export interface FileImportMetadata {
  /** The file's name without its folder. */
  name: string;
  /** The content type, "" when unknown. */
  type: string;
  /** In bytes. */
  size: number;
  /** The path on the page's own origin that gives the file's bytes. */
  url: string;
}

/** What a tab continues with. */
export interface TabRestoreState
  extends Pick<
    DesktopDraftMetadata,
    | "destination"
    | "isDirty"
    | "leftSidebarWidth"
    | "rightSidebarWidth"
    | "leftSidebarVisible"
    | "detailsOrder"
    | "visibleDetails"
  > {
  workspace: DesktopWorkspace | null;
}

/** What a tab's page starts with; it is handed out once. */
export interface WorkspaceHandoff<Settings> {
  /** Names the tab. */
  workspaceId: string;
  tab: TabRestoreState;
  preferences: Settings;
  fileImport: FileImportMetadata | null;
}
