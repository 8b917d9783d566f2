import { stat } from "node:fs/promises";
import { basename } from "node:path";
import type { DesktopHost } from "@sievelab/desktop-host";
import {
  check,
  type DesktopEditorContent,
  type DesktopFileSave,
  desktopEditorContentSchema,
  desktopFileSaveSchema,
} from "@sievelab/schemas";
import { createEditorPath, EDITOR_ORIGIN } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import type { SessionTab } from "../session/session-records.ts";
import type { BoundFile, SessionStore } from "../session/session-store.ts";
import { confirmFileReload } from "../window/dialogs.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";
import { explainUnopenedFile } from "./file-errors.ts";
import type { DocumentKind, RecentDocuments } from "./recent-documents.ts";
import { TemporaryFolder } from "./temporary-folder.ts";
import { withAnswer } from "./with-answer.ts";
import {
  ignoreMissing,
  isUnchanged,
  isWorkspaceFilePath,
  readWorkspaceFile,
  resolveWorkspacePath,
  WORKSPACE_EXTENSION,
  writeWorkspaceFile,
} from "./workspace-file.ts";

/**
 * Opens files in tabs and saves tabs to files. The saves of one tab follow each other, dialogs
 * included; every read or write of a workspace file follows the one before it, whatever the tab.
 */
export class WorkspaceFileDialogs {
  readonly #host: DesktopHost;
  readonly #workspace: WorkspaceWindow;
  readonly #drafts: SessionStore;
  readonly #recentDocuments: RecentDocuments;
  /** The last save or export of each tab that has one under way. */
  readonly #tabWrites = new Map<string, Promise<unknown>>();
  #fileAccess: Promise<unknown> = Promise.resolve();
  readonly #temporaryFolder: TemporaryFolder;

  constructor(
    host: DesktopHost,
    workspace: WorkspaceWindow,
    drafts: SessionStore,
    recentDocuments: RecentDocuments,
  ) {
    this.#host = host;
    this.#workspace = workspace;
    this.#drafts = drafts;
    this.#recentDocuments = recentDocuments;
    this.#temporaryFolder = new TemporaryFolder(host.application.folders.userData);
  }

  async showOpenDialog(kind: DocumentKind): Promise<void> {
    const window = await this.#workspace.present();
    if (!window) return;
    const filters = kind === "workspace" ? workspaceFilters() : undefined;
    const path = await this.#host.dialogs.chooseFile(window, { filters });
    if (path === null || window.isDestroyed) return;
    await this.openPath(path, kind === "workspace" ? kind : undefined);
  }

  /** Opens a path in a tab: a workspace file as a workspace, any other file for its page to load. */
  async openPath(
    path: string,
    kind: DocumentKind = isWorkspaceFilePath(path) ? "workspace" : "file",
  ): Promise<void> {
    try {
      const tab = await this.#workspace.openTab(() =>
        kind === "workspace"
          ? this.#withFileAccess(path, (resolved) => this.#openWorkspace(resolved))
          : this.#openFile(path),
      );
      if (tab) this.#recentDocuments.add(kind, tab.filePath ?? path);
    } catch (cause) {
      throw new Error(explainUnopenedFile(path, cause), { cause });
    }
  }

  /** Saves a tab to its file, or to one that the user chooses; false when the user cancelled. */
  async saveWorkspace(id: string, request: unknown): Promise<boolean> {
    if (!check(desktopFileSaveSchema, request)) {
      throw new Error(t("Invalid workspace save request."));
    }
    return this.#withTabWrite(id, async () => {
      const tab = this.#drafts.requireTab(id);
      if (!this.#workspace.window) throw new Error(t("This workspace cannot be saved right now."));
      const current = request.draft.destination === "file" ? tab.filePath : undefined;
      if (!request.saveAs && current !== undefined && (await isRegularFile(current))) {
        await this.#save(id, request, current, tab.fileDigest);
        return true;
      }
      const chosen = await this.#chooseTarget(id, request, current);
      if (chosen !== null) await this.#save(id, request, chosen);
      return chosen !== null;
    });
  }

  /** Writes a copy to a file that the user chooses; the tab stays as it is. */
  async exportWorkspace(id: string, workspace: unknown): Promise<void> {
    if (!check(desktopEditorContentSchema, workspace)) {
      throw new Error(t("Invalid workspace export request."));
    }
    await this.#withTabWrite(id, async () => {
      const path = await this.#chooseWorkspacePath();
      if (path === null) return;
      await this.#withFileAccess(path, (resolved) => this.#writeFile(resolved, workspace, null));
    });
  }

  /** Resolves when no save or export is under way. */
  async waitForWrites(): Promise<void> {
    while (this.#tabWrites.size) await Promise.allSettled(this.#tabWrites.values());
  }

  async #openWorkspace(path: string): Promise<SessionTab> {
    const open = this.#drafts.state.tabs.find((tab) => tab.filePath === path);
    if (open?.fileDigest && (await isUnchanged(path, open.fileDigest))) return open;
    const file = { path, ...(await readWorkspaceFile(path)) };
    const editorMode = file.workspace.persistedEditorMode;
    const url = EDITOR_ORIGIN + createEditorPath({ editorMode });
    if (!open) return this.#drafts.add(url, { file });
    if (await this.#mayReplace(open)) {
      const page = this.#workspace.views?.tabs.get(open.id);
      if (page) this.#workspace.views?.tabs.discard(page);
      await this.#drafts.reloadFile(open.id, url, file);
    }
    return this.#drafts.requireTab(open.id);
  }

  /** Another program changed the file of a tab: unsaved changes in the tab go only if the user says so. */
  async #mayReplace({ id, filePath = "" }: SessionTab): Promise<boolean> {
    await this.#workspace.saveDraft(id);
    if (!this.#drafts.requireTab(id).isDirty) return true;
    const { window } = this.#workspace;
    return window !== null && confirmFileReload(this.#host, window, basename(filePath));
  }

  async #openFile(path: string): Promise<SessionTab> {
    if (!(await withAnswer(path, () => stat(path))).isFile()) {
      throw new Error(t("This path does not point to a regular file."));
    }
    return this.#drafts.add(`${EDITOR_ORIGIN}/`, { importPath: path });
  }

  /** Asks for a file name; the draft is safe on disk while the dialog is open, if that has room. */
  async #chooseTarget(
    id: string,
    { draft, workspace }: DesktopFileSave,
    current: string | undefined,
  ): Promise<string | null> {
    const { recovery, ...metadata } = draft;
    const content = { ...workspace, ...recovery };
    await this.#drafts.checkpoint(id, { ...metadata, workspace: content }).catch((error) => {
      console.warn("The draft cannot be kept while its file is chosen.", error);
    });
    return this.#chooseWorkspacePath(current);
  }

  async #chooseWorkspacePath(current = `workspace.${WORKSPACE_EXTENSION}`): Promise<string | null> {
    const { window } = this.#workspace;
    if (!window) return null;
    return this.#host.dialogs.chooseSavePath(window, {
      filters: workspaceFilters(),
      suggestedPath: current,
    });
  }

  /** `knownDigest` is that of the file as the tab last read or wrote it. */
  async #save(
    id: string,
    { saved, workspace }: DesktopFileSave,
    path: string,
    knownDigest?: string,
  ): Promise<void> {
    await this.#withFileAccess(path, async (resolved) => {
      // Nobody was asked about this file, so nothing in it may be lost that the tab never had.
      if (knownDigest && !(await isUnchanged(resolved, knownDigest))) {
        throw new Error(
          t("Another program changed this file. Use Save As to replace it or to keep both."),
        );
      }
      const file = await this.#writeFile(resolved, workspace, id);
      // The file is saved also when the disk with the drafts has no room.
      await this.#drafts.checkpoint(id, { ...saved, workspace }, file).catch(() => {});
    });
  }

  /** Writes a file unless a tab other than `ownerId` is saved to it. */
  async #writeFile(
    path: string,
    workspace: DesktopEditorContent,
    ownerId: string | null,
  ): Promise<BoundFile> {
    if (this.#drafts.state.tabs.some((tab) => tab.filePath === path && tab.id !== ownerId)) {
      throw new Error(t("This file is already open. Choose a different file."));
    }
    const digest = await writeWorkspaceFile(path, workspace, this.#temporaryFolder);
    this.#recentDocuments.add("workspace", path);
    return { path, digest };
  }

  async #withTabWrite<Result>(id: string, operation: () => Promise<Result>): Promise<Result> {
    const result = after(this.#tabWrites.get(id), operation);
    this.#tabWrites.set(id, result);
    try {
      return await result;
    } finally {
      if (this.#tabWrites.get(id) === result) this.#tabWrites.delete(id);
    }
  }

  #withFileAccess<Result>(
    path: string,
    action: (resolved: string) => Promise<Result>,
  ): Promise<Result> {
    const result = after(this.#fileAccess, async () =>
      action(await withAnswer(path, () => resolveWorkspacePath(path))),
    );
    this.#fileAccess = result;
    return result;
  }
}

/** Runs an operation once an earlier one has ended, well or not. */
async function after<Result>(
  previous: Promise<unknown> | undefined,
  operation: () => Promise<Result>,
): Promise<Result> {
  await Promise.allSettled([previous]);
  return operation();
}

async function isRegularFile(path: string): Promise<boolean> {
  const stats = await withAnswer(path, () => stat(path)).catch(ignoreMissing);
  return stats?.isFile() ?? false;
}

function workspaceFilters() {
  return [{ name: t("SieveLab workspace"), extensions: [WORKSPACE_EXTENSION] }];
}
