/*
 * Takes the one-way messages of pages and turns them into calls on the tabs, the shell page, the
 * menus and the draft checkpoints. Each channel is registered through hear together with the check
 * that decides whose messages count. The values are of unknown type, so the handlers test them
 * before use. Tabs and the shell page reach each other through here, as some messages are passed
 * on from one to the other.
 */
import type { DesktopHost, MessageSender } from "@sievelab/desktop-host";
import {
  check,
  crashReportSchema,
  draftTextChangeSchema,
  shellLayers,
  workspaceStatusSchema,
} from "@sievelab/schemas";
import { getEditorUrl, isRecord } from "@sievelab/shared";
import { crashReports } from "../crash-reports/crash-reports.ts";
import { reportError } from "../crash-reports/report-error.ts";
import type { MenuChange } from "../menus/desktop-menus.ts";
import type { DraftCheckpoints } from "../session/draft-checkpoints.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";
import type { SenderChecks } from "./senders.ts";

export interface NotificationServices {
  host: DesktopHost;
  workspace: WorkspaceWindow;
  checkpoints: DraftCheckpoints;
  updateMenus: (change: MenuChange) => void;
}

/** Hears what pages tell without waiting for an answer; what fails its checks is dropped. */
export function registerNotifications(
  { host, workspace, checkpoints, updateMenus }: NotificationServices,
  senders: SenderChecks,
): void {
  // Runs identify anew for each message and stops when it gives null. What it finds, such as the
  // views and the tab, goes to the action, which therefore works on the sender's own tab.
  function hear<Sender>(
    channel: string,
    identify: (sender: MessageSender) => Sender | null,
    action: (sender: Sender, page: MessageSender["page"], ...values: unknown[]) => void,
  ): void {
    host.messages.onMessage(channel, (sender, ...values) => {
      const known = identify(sender);
      if (known) action(known, sender.page, ...values);
    });
  }

  // From any page of the editor

  hear("desktop:checkpoint-ready", senders.editor, (_, page, ready) => {
    if (typeof ready === "boolean") checkpoints.setReady(page, ready);
  });
  // The texts are looked up by the sending page, so the message cannot name another page's texts.
  hear("desktop:draft-text", senders.known, (_, page, change) => {
    if (check(draftTextChangeSchema, change)) checkpoints.textsOf(page).change(change);
  });
  hear("desktop:report-crash", senders.known, (_, _page, report) => {
    if (check(crashReportSchema, report)) crashReports?.send("page", report);
  });
  // The command becomes the name of the method called on the page, so nothing but these two words
  // may get through.
  hear("desktop:default-history", senders.known, (_, page, command) => {
    if (command === "undo" || command === "redo") page[command]();
  });

  // From the pages of tabs

  hear("desktop:workspace-started", senders.tab, ({ views, tab }, _, success) => {
    if (typeof success === "boolean") views.tabs.reportStart(tab, success);
  });
  hear("desktop:workspace-status", senders.tab, ({ views, tab }, _, status) => {
    if (check(workspaceStatusSchema, status)) views.updateWorkspace(tab, status);
  });
  hear("desktop:change-preference", senders.tab, ({ views }, _, action) => {
    if (isRecord(action)) views.shell.page.send("desktop:change-preference", action);
  });
  // Only the tab in front can ask for this; a request from a tab in the background is ignored.
  hear("desktop:request-sign-out", senders.tab, ({ views }, page) => {
    if (page === views.layers.shown?.view.page) views.shell.page.send("desktop:request-sign-out");
  });

  // From the shell page

  hear("desktop:preferences", senders.shell, ({ views }, _, settings, preferredEditorPath) => {
    // Gives false when the path is no text; then, as when no editor address results, the settings
    // are dropped too.
    const url = typeof preferredEditorPath === "string" && getEditorUrl(preferredEditorPath, null);
    if (isRecord(settings) && url) views.updatePreferences(settings, url);
  });
  hear("desktop:shell-layout", senders.shell, ({ views }, page, height, value) => {
    const layer = shellLayers.find((known) => known === value);
    // NaN and Infinity are numbers to typeof, so they need a check of their own.
    if (typeof height !== "number" || !Number.isFinite(height) || !layer) return;
    // The page measures without its zoom: a height of 40 at a zoom factor of 1.5 becomes 60.
    // Negative heights become 0.
    views.setShellLayout(Math.max(0, Math.round(height * page.zoomFactor)), layer);
  });
  hear("desktop:return-focus", senders.shell, ({ views }) => views.layers.returnFocus());
  hear("desktop:configure-menu", senders.shell, (_, _page, language, panelShortcutsEnabled) => {
    // A new language is read from files, which can throw. No page waits for an answer, so the
    // error is reported here.
    try {
      updateMenus({
        type: "settings",
        language: String(language),
        panelShortcutsEnabled: panelShortcutsEnabled === true,
      });
    } catch (error) {
      reportError(host, error);
    }
  });
  // The message goes to the page in front, which need not be the shell page that sent it.
  hear("desktop:report-shell-error", senders.shell, ({ views }, _, message) => {
    if (typeof message === "string") views.layers.foreground.send("desktop:shell-error", message);
  });
  hear("desktop:workspace-action", senders.shell, (_, _page, action) => {
    if (isHeaderAction(action)) workspace.runWorkspaceAction(action);
  });
}

/**
 * Narrower than what the menus can ask of a tab: "save", for example, is dropped on this channel.
 */
const HEADER_ACTIONS = ["back", "forward", "toggle-left", "toggle-right"] as const;

/** The actions for which the window's header has buttons. */
function isHeaderAction(value: unknown): value is (typeof HEADER_ACTIONS)[number] {
  // Compares with some because includes on this tuple would not accept a value of unknown type.
  return HEADER_ACTIONS.some((action) => action === value);
}
