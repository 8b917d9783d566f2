import {
  type DesktopBootstrap,
  IDLE_UPDATE,
  type SessionUser,
  type WorkspaceHandoff,
} from "@sievelab/schemas";
import "../../ui/styles/index.css";
import { DEFAULT_SETTINGS, type SettingsState, SIGNED_OUT_USER } from "../../store/index.ts";

type Listener = (value: unknown) => void;

const listeners = new Map<string, Set<Listener>>();

/** What the page told the shell: the member of the runtime that it called, and with what. */
export const sent: unknown[][] = [];

/** Calls those who listen to a subscription of the runtime, such as "onPreferences". */
export function push(subscription: string, value: unknown): void {
  for (const listener of listeners.get(subscription) ?? []) listener(value);
}

export const settings: SettingsState = { ...DEFAULT_SETTINGS, updatedAt: 1, isRestored: true };

/** Somebody who is signed in. */
export const anna: SessionUser = {
  ...SIGNED_OUT_USER,
  userId: 7,
  accountName: "Anna",
  email: "anna@example.org",
  signedIn: true,
};

/** What a new tab hands over. */
export const newTab: WorkspaceHandoff<SettingsState> = {
  workspaceId: "tab",
  tab: { workspace: null, destination: null, isDirty: false },
  preferences: settings,
  fileImport: null,
};

/** Starts a page as the shell does, in a role and with what a tab hands over. */
export async function startPage(
  role: "shell" | "workspace",
  handoff: WorkspaceHandoff<SettingsState> | null = null,
  path = "/",
  account: SessionUser | null = null,
): Promise<void> {
  history.replaceState(null, "", path);
  document.body.innerHTML =
    '<div id="app-loading"></div><div id="regex-app" style="height: 100vh"></div>';
  const access = { account, allowAnonymousAssistantUsage: false };
  const bootstrap: DesktopBootstrap = {
    role,
    upstream: location.origin,
    theme: "dark",
    model: { tabs: [], activeId: null, activeStatus: null },
    signInPhase: null,
    access,
    update: IDLE_UPDATE,
  };
  const replayed: Record<string, unknown> = {
    onTheme: bootstrap.theme,
    onAccess: access,
  };
  const answer =
    (name: string) =>
    (value: unknown, ...more: unknown[]) => {
      if (name === "takeWorkspace") return Promise.resolve(handoff);
      // No host keeps keys here.
      if (name === "holdKeys") return () => {};
      if (!name.startsWith("on")) {
        sent.push([name, value, ...more]);
        // The shell answers that only when another tab is in view.
        return name === "confirmClose" ? new Promise(() => {}) : Promise.resolve();
      }
      const known = listeners.get(name) ?? new Set();
      listeners.set(name, known.add(value as Listener));
      if (name in replayed) (value as Listener)(replayed[name]);
      return () => known.delete(value as Listener);
    };
  Object.assign(window, {
    desktopRuntime: new Proxy(bootstrap, {
      get: (_, name: string) => (name === "bootstrap" ? bootstrap : answer(name)),
    }),
  });
  await import("../main.ts");
}
