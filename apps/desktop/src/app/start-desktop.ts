import { join } from "node:path";
import type { DesktopHost } from "@sievelab/desktop-host";
import { AccountSession } from "../account/account-session.ts";
import { reportError } from "../crash-reports/report-error.ts";
import { RecentDocuments } from "../files/recent-documents.ts";
import { WorkspaceFileDialogs } from "../files/workspace-file-dialogs.ts";
import { installDesktopMenus, type MenuChange } from "../menus/desktop-menus.ts";
import { registerMessages } from "../messages/register-messages.ts";
import { OWN_ORIGIN } from "../network/own-server.ts";
import { serveLocalRequest } from "../network/serve-local-request.ts";
import { DraftCheckpoints } from "../session/draft-checkpoints.ts";
import { restoreSession } from "../session/restore-session.ts";
import { checkForUpdates } from "../updates/check-for-updates.ts";
import { DesktopUpdates } from "../updates/desktop-updates.ts";
import {
  explainPreservedSettings,
  explainUnopenedTab,
  showRecoveryNotice,
} from "../window/dialogs.ts";
import { registerDesktopPermissions } from "../window/permissions.ts";
import { tellOfSaving } from "../window/tell-of-saving.ts";
import { WorkspaceWindow } from "../window/workspace-window.ts";
import { edition } from "./edition.ts";
import type { LaunchQueue } from "./launch-queue.ts";
import { DesktopShutdown } from "./shutdown.ts";

/**
 * Builds the shell's parts, each upon those before it, and opens the window with the pages that were
 * built into `pagesFolder`.
 */
export async function startDesktop(
  host: DesktopHost,
  launches: LaunchQueue,
  pagesFolder: string,
): Promise<void> {
  const { application } = host;
  if (application.isPackaged) application.setApplicationId(edition.product.appId);
  host.sessions.default.setAcceptedLanguages(application.preferredLanguages.join(","));
  const profile = application.folders.userData;
  const { session: drafts, warning } = await restoreSession(
    join(profile, "session"),
    host.unwritten,
  );
  const checkpoints = new DraftCheckpoints(drafts, host.unwritten);
  // The window reports changes from its first moment on, before there are menus to tell.
  let updateMenus: (change: MenuChange) => void = () => {};
  const workspace = new WorkspaceWindow({
    host,
    drafts,
    checkpoints,
    actions: {
      waitForFileWrites: () => files.waitForWrites(),
      isQuitting: () => shutdown.quitting,
      isResetting: () => accounts.clearing,
      canOpenEditor: () => accounts.canOpenEditor,
      hasLaunches: () => !launches.isEmpty,
      openFile: (path) => launches.dispatch({ type: "file", path }),
      onWorkspaceChange() {
        updateMenus({ type: "state" });
        launches.openPending();
      },
    },
  });
  const accounts = new AccountSession({
    host,
    drafts,
    workspace,
    path: join(profile, "account.bin"),
    onAccessChange() {
      updateMenus({ type: "state" });
      launches.openPending();
      updates.setPolling(accounts.canOpenEditor);
      // The own server knows nobody who was never signed in here: it need not open for this.
      if (accounts.canSignOut || drafts.state.upstream !== OWN_ORIGIN) {
        accounts.refreshAccess().catch(() => {});
      }
    },
    onSignInEnd: () => launches.openPending(),
  });
  const shutdown = new DesktopShutdown(workspace.closing, () => application.quit());
  const updates = new DesktopUpdates(host, shutdown, (state) =>
    workspace.broadcast("desktop:update-state", state),
  );
  const recentDocuments = new RecentDocuments(profile, application.platform, host.unwritten, () =>
    updateMenus({ type: "history" }),
  );
  const files = new WorkspaceFileDialogs(host, workspace, drafts, recentDocuments);

  registerDesktopPermissions(host, (page) => Boolean(workspace.views?.identify(page)));
  host.serveRequests((request) =>
    serveLocalRequest(request, {
      session: host.sessions.default,
      pagesFolder,
      upstream: drafts.state.upstream,
      getImportFileUrl: (tabId) => workspace.views?.tabs.get(tabId)?.importFile?.fileUrl ?? null,
    }),
  );
  updateMenus = installDesktopMenus({
    host,
    workspace,
    accounts,
    recentDocuments,
    pagesFolder,
    dispatch: (launch) => launches.dispatch(launch),
    checkForUpdates: () => checkForUpdates(host, workspace.window, updates, accounts),
  });
  registerMessages({
    host,
    workspace,
    drafts,
    accounts,
    checkpoints,
    updates,
    files,
    updateMenus: (change) => updateMenus(change),
  });
  tellOfSaving(host.unwritten, () => workspace.views?.layers.foreground ?? null);
  application.on("beforeQuit", (event) => {
    if (shutdown.quitting) return;
    event.cancel();
    if (event.isUnattended) host.dialogs.dismissAll();
    const quitting = event.isUnattended ? shutdown.quitUnattended() : shutdown.quit();
    quitting.catch((error) => reportError(host, error));
  });

  launches.services = { workspace, accounts, files };
  const restoring = accounts.initialize();
  // The window need not wait for a keyring that asks for its password. Only the self-hosted edition
  // learns its server from there.
  if (edition.isEnterprise) await restoring;
  const unopened = drafts.findTab(drafts.opening.unopenedId ?? "") ? explainUnopenedTab() : null;
  await workspace.open();
  void restoring.then((account) => {
    updates.setPolling(accounts.canOpenEditor);
    const warnings = [warning, unopened, account, explainPreservedSettings(host.preservedStorage)];
    if (workspace.window) return showRecoveryNotice(host, workspace.window, warnings);
  });
  launches.openPending();
}
