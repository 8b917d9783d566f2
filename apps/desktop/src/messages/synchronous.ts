/*
 * Answers `desktop:bootstrap` with the state that a page starts from. Unlike the request channels
 * it does not refuse an unknown sender: `senders.editor` gives null, and the page gets an answer
 * with the role "unowned".
 */
import type { DesktopHost } from "@sievelab/desktop-host";
import { type DesktopBootstrap, IDLE_UPDATE } from "@sievelab/schemas";
import type { AccountSession } from "../account/account-session.ts";
import type { SessionStore } from "../session/session-store.ts";
import type { DesktopUpdates } from "../updates/desktop-updates.ts";
import { EMPTY_TAB_MODEL } from "../window/tab-model.ts";
import type { DesktopSender } from "../window/workspace-views.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";
import type { SenderChecks } from "./senders.ts";

export interface SynchronousServices {
  host: DesktopHost;
  workspace: WorkspaceWindow;
  drafts: SessionStore;
  accounts: AccountSession;
  updates: DesktopUpdates;
}

/** Answers the question for which a page stands still while it starts. */
export function registerSynchronousMessages(
  services: SynchronousServices,
  senders: SenderChecks,
): void {
  const { messages } = services.host;
  messages.handleSynchronous("desktop:bootstrap", (sender) =>
    createBootstrap(services, senders.editor(sender)),
  );
}

function createBootstrap(
  { workspace, drafts, accounts, updates }: SynchronousServices,
  sender: DesktopSender | null,
): DesktopBootstrap {
  const common = {
    upstream: drafts.state.upstream,
    theme: workspace.theme,
    model: EMPTY_TAB_MODEL,
    signInPhase: null,
  };
  // Also reached while the account is being cleared, since `senders.editor` then gives null for
  // every page. Such a page learns the upstream and the theme, but nothing of the account or of
  // updates.
  if (!sender) {
    const access = { account: null, allowAnonymousAssistantUsage: false };
    return { ...common, role: "unowned", access, update: IDLE_UPDATE };
  }
  const { access, signInPhase } = accounts;
  const owned = { ...common, access, update: updates.state };
  // Spare pages are told "workspace" too. They keep the empty model and the null sign-in phase
  // from `common`, which only the shell's answer overrides.
  if (sender.role !== "shell") return { ...owned, role: "workspace" };
  return { ...owned, role: "shell", model: sender.views.model, signInPhase };
}
