/*
 * Connects the request channels of the pages to the window, the drafts, the account, the updates
 * and the file dialogs. Most channels go through `handle`, which turns the sender into a known one
 * or refuses it before the action runs. Beneath it `answer` puts whatever is thrown into words.
 * Long texts can come ahead of the request they belong to, so `checkpoints` holds them by page and
 * puts them back in when the request arrives.
 */
import type { DesktopHost, MessageSender } from "@sievelab/desktop-host";
import { check } from "@sievelab/schemas";
import { MAX_TAB_NAME_LENGTH } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import * as v from "valibot";
import type { AccountSession } from "../account/account-session.ts";
import { edition } from "../app/edition.ts";
import { reportError } from "../crash-reports/report-error.ts";
import { explainError } from "../files/file-errors.ts";
import type { WorkspaceFileDialogs } from "../files/workspace-file-dialogs.ts";
import type { DraftCheckpoints } from "../session/draft-checkpoints.ts";
import type { SessionStore } from "../session/session-store.ts";
import type { DesktopUpdates } from "../updates/desktop-updates.ts";
import { openChromiumCredits } from "../window/browser-credits.ts";
import type { DesktopSender } from "../window/workspace-views.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";
import { isEditorFrame, type SenderChecks } from "./senders.ts";

export interface RequestServices {
  host: DesktopHost;
  workspace: WorkspaceWindow;
  drafts: SessionStore;
  accounts: AccountSession;
  checkpoints: DraftCheckpoints;
  updates: DesktopUpdates;
  files: WorkspaceFileDialogs;
}

/**
 * A list that names a tab twice is refused: for "a", "b", "a" the set has 2 entries and the array
 * 3. An empty list passes.
 */
const tabIdsSchema = v.pipe(
  v.array(v.string()),
  v.check((ids) => new Set(ids).size === ids.length),
);

/**
 * The name may be empty or exactly `MAX_TAB_NAME_LENGTH` long. A longer one is refused, not
 * shortened.
 */
const tabRenameSchema = v.object({
  id: v.string(),
  name: v.pipe(v.string(), v.maxLength(MAX_TAB_NAME_LENGTH)),
});

/** Answers the pages' requests; whatever is thrown reaches the page as a sentence. */
export function registerRequests(services: RequestServices, senders: SenderChecks): void {
  const { host, workspace, drafts, accounts, checkpoints, updates, files } = services;

  function answer(
    channel: string,
    action: (sender: MessageSender, ...values: unknown[]) => unknown,
  ): void {
    host.messages.handleRequest(channel, async (...request) => {
      try {
        // The `await` is needed: without it a rejected promise would leave the `try` unseen, and
        // the page would get the raw error.
        return await action(...request);
      } catch (cause) {
        throw new Error(explainError(cause), { cause });
      }
    });
  }

  // Runs the action only for a sender that `identify` accepts, and passes the known sender on in
  // place of the raw one. Just the first value reaches the action, so a channel with more values
  // has to use `answer` and check the sender itself.
  function handle<Sender>(
    channel: string,
    identify: (sender: MessageSender) => Sender | null,
    action: (value: unknown, sender: Sender) => unknown,
  ): void {
    answer(channel, (sender, value) => {
      const known = identify(sender);
      if (!known) throw createSenderError();
      return action(value, known);
    });
  }

  /** Names the sending tab, and puts the long texts into its request that came ahead of it. */
  function readTabRequest(value: unknown, sender: DesktopSender) {
    // `senders.editor` lets the shell and spare pages through as well, and only a workspace sender
    // has the tab that is read next.
    if (sender.role !== "workspace") throw new Error(t("Invalid workspace."));
    const { id, view } = sender.tab;
    const { page } = view;
    return { id, page, request: checkpoints.textsOf(page).insertInto(value) };
  }

  // A click can come before a new tab has got what was typed for it.
  handle("desktop:new-tab", senders.shell, async (_, { views }) => {
    await views.window.finishKeys(views.shell.page);
    await workspace.newTab();
  });
  handle("desktop:start-workspaces", senders.shell, (_, { views }) => views.selection.start());
  handle("desktop:select-workspace", senders.shell, (id, { views }) =>
    views.selection.select(String(id)),
  );
  handle("desktop:request-close", senders.shell, (ids) => workspace.requestClose(readTabIds(ids)));
  handle("desktop:confirm-close", senders.shell, (ids, { views }) => views.close(readTabIds(ids)));
  handle("desktop:reorder-workspaces", senders.shell, (ids) => drafts.reorder(readTabIds(ids)));
  handle("desktop:rename-workspace", senders.shell, (rename) => {
    if (!check(tabRenameSchema, rename)) throw new Error(t("Invalid workspace name."));
    return drafts.rename(rename.id, rename.name);
  });

  handle("desktop:take-workspace", senders.editor, async (_, sender) => {
    if (sender.role === "shell") return null;
    // A spare page's answer waits for `spare.tab`, while a workspace page already has its tab.
    const tab = sender.role === "spare" ? await sender.spare.tab : sender.tab;
    const handoff = await sender.views.take(tab);
    // A null handoff goes back as it is. Otherwise only its `tab` is replaced, by what `handOver`
    // makes of it for the texts of that tab's page.
    return handoff && { ...handoff, tab: checkpoints.textsOf(tab.view.page).handOver(handoff.tab) };
  });
  // Takes two values, so it cannot go through `handle`. The texts are looked up by the sending
  // page, so a page names a text but never another page.
  answer("desktop:read-draft-text", (sender, name, from) => {
    if (!senders.tab(sender)) throw createSenderError();
    return checkpoints.textsOf(sender.page).readPiece(String(name), Number(from));
  });
  handle("desktop:save-file", senders.editor, async (value, sender) => {
    const { id, page, request } = readTabRequest(value, sender);
    // No older draft may follow what the save says of the tab.
    await checkpoints.finish(page);
    return files.saveWorkspace(id, request);
  });
  handle("desktop:export", senders.editor, (value, sender) => {
    const { id, request } = readTabRequest(value, sender);
    // `Object` keeps a null request from throwing here: `Object(null).workspace` is undefined, and
    // `exportWorkspace` gets that.
    return files.exportWorkspace(id, Object(request).workspace);
  });

  answer("desktop:checkpoint", (sender, draft = null, requestId = null) => {
    // `known` is used instead of `editor` because it ignores `accounts.clearing`, so drafts are
    // still taken while the account changes.
    const known = senders.known(sender);
    // A page that just went may still send a last draft by itself; nobody waits for the answer.
    if (!known && requestId === null) return;
    // With a request id somebody waits, so an unknown sender gets an error. A known page must also
    // still show the editor, which `known` does not check.
    if (!known || !isEditorFrame(sender)) throw createSenderError();
    // Shell and spare pages have no tab of their own here, so their drafts go on with a null id.
    const tabId = known.role === "workspace" ? known.tab.id : null;
    return checkpoints.receive(sender.page, tabId, draft, requestId);
  });

  handle("desktop:chromium-credits", senders.editor, () => openChromiumCredits(host));
  // A failed reload goes to the error report instead of failing the page's request.
  handle("desktop:reload", senders.editor, () =>
    workspace.loading.reload().catch((error) => reportError(host, error)),
  );

  handle("desktop:sign-in", senders.editor, () => accounts.signIn());
  handle("desktop:cancel-sign-in", senders.shell, () => accounts.cancelSignIn());
  handle("desktop:sign-out", senders.shell, () => accounts.signOut());
  // Only a literal `true` counts as a deleted account; a missing value, 1 or "true" all become
  // false.
  handle("desktop:refresh-access", senders.editor, (isAccountDeleted) =>
    accounts.refreshAccess(isAccountDeleted === true),
  );
  handle("desktop:connect-to-server", senders.shell, (address) =>
    accounts.connectToServer(readEnterpriseUpstream(address)),
  );
  handle("desktop:apply-update", senders.editor, (shown) => updates.apply(shown));
}

function createSenderError(): Error {
  return new Error(t("This action requires a desktop editor."));
}

function readTabIds(value: unknown): string[] {
  if (!check(tabIdsSchema, value)) throw new Error(t("Invalid workspace list."));
  return value;
}

/**
 * The edition is asked first, so outside the enterprise edition every value is refused, whatever
 * its type. Here the address only has to be a string.
 */
function readEnterpriseUpstream(value: unknown): string {
  if (!edition.isEnterprise) throw new Error(t("This edition connects to SieveLab."));
  if (typeof value !== "string") throw new Error(t("Invalid upstream."));
  return value;
}
