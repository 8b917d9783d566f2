/*
 * Turns the host's plain requests, messages and subscriptions into the typed object that a page
 * calls. Most members only bind a channel name; the others reshape their arguments or keep an
 * order of steps. Values that a page needs from the start come from the bootstrap and are replaced
 * as newer ones arrive. Whatever carries a workspace goes through one shared draft line, which
 * remembers the long texts that the shell already has.
 */
import type { BridgeHost } from "@sievelab/desktop-host";
import type {
  AccountAccess,
  DesktopBootstrap,
  DesktopRuntime,
  DesktopUpdateState,
  HistoryCommand,
  PageAction,
  SignInPhase,
  TabCommand,
  TabRestoreState,
  WorkspaceHandoff,
} from "@sievelab/schemas";
import { EDITOR_ORIGIN } from "@sievelab/shared";
import { DraftLine } from "./draft-line.ts";
import { subscribe, subscribeLatest } from "./subscriptions.ts";

/** Builds the page's way to the shell: each member is one channel. */
export function createDesktopRuntime(
  host: BridgeHost,
  bootstrap: DesktopBootstrap,
): DesktopRuntime {
  // Takes the channel first and the arguments later. The cast is only a claim: nothing checks the
  // shell's answer at run time, so a channel and its types must be changed together with the
  // shell's end.
  const request =
    <Arguments extends unknown[], Result = void>(channel: string) =>
    (...values: Arguments) =>
      host.request(channel, ...values) as Promise<Result>;
  const send =
    <Arguments extends unknown[]>(channel: string) =>
    (...values: Arguments) =>
      host.send(channel, ...values);
  // Starts at null because the bootstrap's values are not used for settings; null stands for none
  // so far.
  const latestPreferences = subscribeLatest<object | null>(host, "desktop:preferences", null);
  const checkpointRequests = subscribe<string>(host, "desktop:checkpoint-request");
  const takeWorkspace = request<[], WorkspaceHandoff<object> | null>("desktop:take-workspace");
  // There must be one line for the whole page: what it receives in takeWorkspace is what later
  // saves, exports and checkpoints are compared with.
  const draftLine = new DraftLine(host);
  const rename = request<[{ id: string; name: string }]>("desktop:rename-workspace");

  return {
    bootstrap,

    onTabModel: subscribeLatest(host, "desktop:tabs", bootstrap.model),
    onTabCommand: subscribe<TabCommand>(host, "desktop:tab-command"),
    newTab: request("desktop:new-tab"),
    startWorkspaces: request("desktop:start-workspaces"),
    selectWorkspace: request("desktop:select-workspace"),
    requestClose: request("desktop:request-close"),
    confirmClose: request("desktop:confirm-close"),
    // The page gives two arguments, but the channel carries one record.
    renameWorkspace: (id, name) => rename({ id, name }),
    reorderWorkspaces: request("desktop:reorder-workspaces"),

    async takeWorkspace() {
      const handoff = await takeWorkspace();
      // Null, when there is nothing to take over, is passed on as it is. Otherwise the tab comes
      // with references in place of its long texts, and the page gets it only once all of them
      // have been read.
      return (
        handoff && { ...handoff, tab: (await draftLine.receive(handoff.tab)) as TabRestoreState }
      );
    },
    workspaceStarted: send("desktop:workspace-started"),
    publishWorkspace: send("desktop:workspace-status"),
    workspaceAction: send("desktop:workspace-action"),
    onWorkspaceAction: subscribe<PageAction>(host, "desktop:workspace-action"),
    onNavigate: subscribe<string>(host, "desktop:navigate"),

    setShellLayout: send("desktop:shell-layout"),
    returnFocus: send("desktop:return-focus"),
    onMenuDismissed: subscribe<void>(host, "desktop:dismiss-menu"),
    holdKeys: host.holdKeys,
    configureMenu: send("desktop:configure-menu"),
    onTheme: subscribeLatest(host, "desktop:theme", bootstrap.theme),
    reportShellError: send("desktop:report-shell-error"),
    reportCrash: send("desktop:report-crash"),
    onShellError: subscribe<string>(host, "desktop:shell-error"),
    onSaving: subscribe<string | null>(host, "desktop:saving"),
    onDownloaded: subscribe<{ folder: string; name: string } | null>(host, "desktop:downloaded"),
    onShowLicenses: subscribe<void>(host, "desktop:licenses"),
    openChromiumCredits: request("desktop:chromium-credits"),
    reload: request("desktop:reload"),

    publishPreferences: send("desktop:preferences"),
    onPreferences: (listener) =>
      latestPreferences((settings) => {
        // Holds back the null from before the first settings, so a listener can count on an
        // object.
        if (settings) listener(settings);
      }),
    changePreference: send("desktop:change-preference"),
    onPreferenceChange: subscribe<object>(host, "desktop:change-preference"),

    editHistory: send("desktop:default-history"),
    onEditHistory: subscribe<HistoryCommand>(host, "desktop:edit-history"),

    saveWorkspaceFile(file) {
      const { draft, saved } = file;
      // Both states carry an address of their own, so both are rewritten. This constant hides the
      // helper of the same name within the method.
      const request = { ...file, draft: withEditorUrl(draft), saved: withEditorUrl(saved) };
      return draftLine.send("desktop:save-file", request, true) as Promise<boolean>;
    },
    async exportWorkspace(workspace) {
      // The workspace is wrapped so that it stands under the same key as in a draft. Long texts
      // are known by their place, so those that the shell has need not go up again.
      await draftLine.send("desktop:export", { workspace }, true);
    },
    async checkpoint(draft, requestId) {
      // Without an id the page sends the draft of its own accord, and long texts may wait for idle
      // moments. With an id the shell is waiting, so they go up without a pause.
      const isUrgent = requestId !== null;
      const sent = draft && withEditorUrl(draft);
      await draftLine.send("desktop:checkpoint", sent, isUrgent, requestId);
    },
    onCheckpoint(listener) {
      const unsubscribe = checkpointRequests(listener);
      // Comes after subscribing: a shell that hears this may ask at once, and the listener must be
      // there by then.
      host.send("desktop:checkpoint-ready", true);
      return () => {
        unsubscribe();
        host.send("desktop:checkpoint-ready", false);
      };
    },

    signIn: request("desktop:sign-in"),
    cancelSignIn: request("desktop:cancel-sign-in"),
    onSignInPhase: subscribeLatest<SignInPhase>(
      host,
      "desktop:sign-in-phase",
      bootstrap.signInPhase,
    ),
    requestSignOut: send("desktop:request-sign-out"),
    onSignOutRequested: subscribe<void>(host, "desktop:request-sign-out"),
    signOut: request("desktop:sign-out"),
    connectToServer: request("desktop:connect-to-server"),
    onServerRequested: subscribe<void>(host, "desktop:request-server"),
    onAccess: subscribeLatest<AccountAccess>(host, "desktop:access", bootstrap.access),
    refreshAccess: request("desktop:refresh-access"),

    applyUpdate: request("desktop:apply-update"),
    onUpdate: subscribeLatest<DesktopUpdateState>(host, "desktop:update-state", bootstrap.update),
  };
}

/**
 * The shell knows pages by their address on the editor's origin; the page itself may see the same
 * path behind another origin, which is the host's affair.
 */
function withEditorUrl<Draft extends { url: string }>(draft: Draft): Draft {
  // A relative address is resolved against the page's own. On the page's origin, "/a?b=1#c"
  // becomes the editor's origin followed by "/a?b=1#c".
  const url = new URL(draft.url, location.href);
  // The host includes the port, so the same machine at another port counts as elsewhere and its
  // address stays untouched.
  if (url.protocol !== location.protocol || url.host !== location.host) return draft;
  return { ...draft, url: EDITOR_ORIGIN + url.pathname + url.search + url.hash };
}
