import type { CrashReport } from "./crash-report.ts";
import type {
  AccountAccess,
  DesktopBootstrap,
  DesktopUpdateState,
  SignInPhase,
  WorkspaceHandoff,
} from "./desktop-bootstrap.ts";
import type { DesktopDraftCheckpoint, DesktopFileSave } from "./desktop-draft.ts";
import type {
  DesktopTabModel,
  HistoryCommand,
  PageAction,
  ShellLayer,
  TabCommand,
  Theme,
  WorkspaceAction,
  WorkspaceStatus,
} from "./desktop-tabs.ts";
import type { DesktopEditorContent } from "./desktop-workspace.ts";

/** Adds a listener and returns the operation that removes it. */
export type Subscribe<Value> = (listener: (value: Value) => void) => () => void;

/**
 * The page's way to the shell, the global `desktopRuntime`. Requests reject with the shell's
 * message. A subscription marked "replays" calls its listener at once with the newest value.
 *
 * The shell only passes settings on; `Settings` and `SettingsAction` are the pages' own types.
 */
export interface DesktopRuntime<Settings = object, SettingsAction = object> {
  readonly bootstrap: DesktopBootstrap;

  /** Replays. */
  onTabModel: Subscribe<DesktopTabModel>;
  /** Keys wait for what the command leads to, until a question stands there or `returnFocus` is called. */
  onTabCommand: Subscribe<TabCommand>;
  newTab(): Promise<void>;
  /** Shows the tab of the last time, or a new one; resolves once it is there. */
  startWorkspaces(): Promise<void>;
  selectWorkspace(id: string): Promise<void>;
  /** Closes the tabs unless one of them has unsaved changes. */
  requestClose(ids: readonly string[]): Promise<"needs-confirmation" | "done">;
  confirmClose(ids: readonly string[]): Promise<void>;
  renameWorkspace(id: string, name: string): Promise<void>;
  reorderWorkspaces(ids: readonly string[]): Promise<void>;

  /** Null when the page is no tab's, or was loaded a second time. */
  takeWorkspace(): Promise<WorkspaceHandoff<Settings> | null>;
  workspaceStarted(ready: boolean): void;
  publishWorkspace(status: WorkspaceStatus): void;
  workspaceAction(action: WorkspaceAction): void;
  onWorkspaceAction: Subscribe<PageAction>;
  /** Hears an address on the editor's origin that the page should go to. */
  onNavigate: Subscribe<string>;

  /** The height of the header in CSS pixels. */
  setShellLayout(height: number, layer: ShellLayer): void;
  /** Has what is typed next go to the active tab, or to the one on its way. */
  returnFocus(): void;
  /** The user turns to a tab, and a menu that lies over it is to close. */
  onMenuDismissed: Subscribe<void>;
  /** Has keys wait while the page brings the field that they are for; returns what ends that. */
  holdKeys(): () => void;
  configureMenu(language: string, panelShortcutsEnabled: boolean): void;
  /** Replays. */
  onTheme: Subscribe<Theme>;
  reportShellError(message: string): void;
  /** Tells of a failure that nobody expected; the shell decides whether the makers hear of it. */
  reportCrash(report: CrashReport): void;
  onShellError: Subscribe<string>;
  /** Hears why changes cannot be saved, and null once they all are. */
  onSaving: Subscribe<string | null>;
  /** Hears of files that the browser has saved for the page, with their folder; null for one that it could not. */
  onDownloaded: Subscribe<{ folder: string; name: string } | null>;
  onShowLicenses: Subscribe<void>;
  openChromiumCredits(): Promise<void>;
  reload(): Promise<void>;

  publishPreferences(settings: Settings, preferredEditorPath: string): void;
  /** Replays, once there are settings. */
  onPreferences: Subscribe<Settings>;
  changePreference(action: SettingsAction): void;
  onPreferenceChange: Subscribe<SettingsAction>;

  /** Has the browser itself undo or redo in the page's focused field. */
  editHistory(command: HistoryCommand): void;
  onEditHistory: Subscribe<HistoryCommand>;

  /** False when the user cancelled. */
  saveWorkspaceFile(request: DesktopFileSave): Promise<boolean>;
  exportWorkspace(content: DesktopEditorContent): Promise<void>;
  /** A null draft means that nothing changed; the id is that of the request it answers. */
  checkpoint(draft: DesktopDraftCheckpoint | null, requestId: string | null): Promise<void>;
  /** Hears the ids of requests for a checkpoint; they come only while someone listens. */
  onCheckpoint: Subscribe<string>;

  signIn(): Promise<boolean>;
  cancelSignIn(): Promise<void>;
  /** Replays. */
  onSignInPhase: Subscribe<SignInPhase>;
  requestSignOut(): void;
  onSignOutRequested: Subscribe<void>;
  signOut(): Promise<void>;
  connectToServer(address: string): Promise<void>;
  /** The user wants to choose another server. */
  onServerRequested: Subscribe<void>;
  /** Replays. */
  onAccess: Subscribe<AccountAccess>;
  /**
   * Asks the backend who is signed in now. If it has ended the session, the user is asked to sign in
   * again, unless they have just deleted their account.
   */
  refreshAccess(isAccountDeleted?: boolean): Promise<AccountAccess>;

  /** Takes the next step of the update that the page shows; an outdated state does nothing. */
  applyUpdate(shown: DesktopUpdateState): Promise<void>;
  /** Replays. */
  onUpdate: Subscribe<DesktopUpdateState>;
}
