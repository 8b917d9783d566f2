import type { MessageSender } from "@sievelab/desktop-host";
import { EDITOR_ORIGIN } from "@sievelab/shared";
import type { AccountSession } from "../account/account-session.ts";
import type { DesktopSender } from "../window/workspace-views.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";

/** The shell page, as the sender of a message. */
export type ShellSender = Extract<DesktopSender, { role: "shell" }>;

/** The page of a tab, as the sender of a message. */
export type TabSender = Extract<DesktopSender, { role: "workspace" }>;

/** Tells who sent a message; null for everybody who may not send it. */
export interface SenderChecks {
  /** A page of the window, whatever its address, also while the account changes. */
  known(sender: MessageSender): DesktopSender | null;
  editor(sender: MessageSender): DesktopSender | null;
  shell(sender: MessageSender): ShellSender | null;
  tab(sender: MessageSender): TabSender | null;
}

/** A page speaks for itself only from its top frame and while it shows the editor. */
export function isEditorFrame({ isMainFrame, address }: MessageSender): boolean {
  return isMainFrame && address.startsWith(`${EDITOR_ORIGIN}/`);
}

export function createSenderChecks(
  workspace: WorkspaceWindow,
  accounts: AccountSession,
): SenderChecks {
  const known = ({ page, isMainFrame }: MessageSender) =>
    (isMainFrame && workspace.views?.identify(page)) || null;
  const editor = (sender: MessageSender) =>
    isEditorFrame(sender) && !accounts.clearing ? known(sender) : null;
  return {
    known,
    editor,
    shell(sender) {
      const found = editor(sender);
      return found?.role === "shell" ? found : null;
    },
    tab(sender) {
      const found = editor(sender);
      return found?.role === "workspace" ? found : null;
    },
  };
}
