import type { HostApplication } from "./interface/application.ts";
import type { HostDialogs } from "./interface/dialogs.ts";
import type { HostMenus } from "./interface/menus.ts";
import type { HostMessages } from "./interface/messages.ts";
import type { HostView, ViewOptions } from "./interface/pages.ts";
import type { HostPermissions } from "./interface/permissions.ts";
import type { SecureStorage } from "./interface/secure-storage.ts";
import type { HostSessions } from "./interface/sessions.ts";
import type { HostClipboard, HostTheme, OperatingSystem } from "./interface/system.ts";
import type { UpdateClient } from "./interface/updates.ts";
import type { HostWindow, WindowOptions } from "./interface/windows.ts";
import type { UnwrittenFiles } from "./system/unwritten-files.ts";

export * from "./interface/application.ts";
export * from "./interface/dialogs.ts";
export * from "./interface/events.ts";
export * from "./interface/menus.ts";
export * from "./interface/messages.ts";
export * from "./interface/pages.ts";
export * from "./interface/permissions.ts";
export * from "./interface/secure-storage.ts";
export * from "./interface/sessions.ts";
export * from "./interface/system.ts";
export * from "./interface/updates.ts";
export * from "./interface/windows.ts";

/**
 * What the shell asks of the program that shows its windows. Two forms exist: Chromium steered from
 * Node, and one in memory for tests of the shell's logic.
 *
 * Addresses are always the shell's own, `svlb://editor/…`; what pages see instead is the host's
 * affair. Commands without a result take effect in the order in which they were given. A part that
 * this computer's host cannot offer is null.
 */
export interface DesktopHost {
  readonly application: HostApplication;
  readonly messages: HostMessages;
  readonly permissions: HostPermissions;
  readonly sessions: HostSessions;
  readonly secureStorage: SecureStorage;
  readonly dialogs: HostDialogs;
  readonly menus: HostMenus;
  readonly theme: HostTheme;
  readonly clipboard: HostClipboard;
  readonly system: OperatingSystem;
  readonly updates: UpdateClient | null;
  /** Whatever the disk has not taken, from the host and from the shell. */
  readonly unwritten: UnwrittenFiles;
  /** Where the pages' local storage is that this start could not read; null when it could. */
  readonly preservedStorage: string | null;

  createWindow(options: WindowOptions): HostWindow;
  /** Makes a view; its page loads once the view was added to a window. */
  createView(options: ViewOptions): HostView;
  /**
   * Answers every request of the pages for `svlb:` addresses. A handler that throws makes the
   * request fail like a broken connection. The request's `signal` fires when the page cancels it.
   */
  serveRequests(handler: (request: Request) => Response | Promise<Response>): void;
}
