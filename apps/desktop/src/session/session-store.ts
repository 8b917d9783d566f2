import { randomUUID } from "node:crypto";
import type { UnwrittenFiles } from "@sievelab/desktop-host";
import type { DesktopDraftCheckpoint, DesktopWorkspace, TabRestoreState } from "@sievelab/schemas";
import { createEditorPath, EDITOR_ORIGIN, parseEditorPath } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { type Edition, edition as thisEdition } from "../app/edition.ts";
import { explainError } from "../files/file-errors.ts";
import type { OpeningNote } from "./opening-note.ts";
import type { SessionPersistence } from "./session-persistence.ts";
import type { SessionState, SessionTab } from "./session-records.ts";

/** A workspace file as this application last read or wrote it. */
export interface BoundFile {
  path: string;
  /** The SHA-256 of its text. */
  digest: string;
}

export type LoadedFile = BoundFile & { workspace: DesktopWorkspace };

type Change = (state: SessionState) => SessionState | Promise<SessionState>;

/**
 * The open tabs and their drafts. Every change goes through one queue: it sees what the one before it left,
 * and ends when it is on disk. What the disk does not take is changed all the same, and written later.
 */
export class SessionStore {
  /** Called when a tab was added or moved, or has another name or file. */
  onTabListChange: () => void = () => {};
  readonly #persistence: SessionPersistence;
  readonly #unwritten: UnwrittenFiles;
  #state: SessionState;
  /** The state that is on disk. */
  #written: SessionState | null = null;
  /** Why the newest state is not. */
  #problem: Error | null = null;
  #queue: Promise<unknown> = Promise.resolve();

  constructor(
    persistence: SessionPersistence,
    initial: SessionState | null,
    unwritten: UnwrittenFiles,
    { isEnterprise, publicUpstream }: Edition = thisEdition,
  ) {
    this.#persistence = persistence;
    this.#unwritten = unwritten;
    this.#state = initial ?? {
      upstream: isEnterprise ? null : publicUpstream,
      activeId: null,
      tabs: [],
    };
  }

  get state(): SessionState {
    return this.#state;
  }

  /** Which tab is opened without the user's asking for it. */
  get opening(): OpeningNote {
    return this.#persistence.opening;
  }

  findTab(id: string): SessionTab | undefined {
    return this.#state.tabs.find((tab) => tab.id === id);
  }

  requireTab(id: string): SessionTab {
    const tab = this.findTab(id);
    if (!tab) throw new Error(t("This workspace is no longer open."));
    return tab;
  }

  /** Reads what the tab continues with. */
  async loadTab(tab: SessionTab): Promise<TabRestoreState> {
    const { data, snapshotFileName, destination, isDirty } = tab;
    const { leftSidebarWidth, rightSidebarWidth } = tab;
    const { leftSidebarVisible, detailsOrder, visibleDetails } = tab;
    const workspace =
      data ?? (snapshotFileName ? await this.#persistence.loadSnapshot(snapshotFileName) : null);
    return {
      ...{ workspace, destination, isDirty, leftSidebarWidth, rightSidebarWidth },
      ...{ leftSidebarVisible, detailsOrder, visibleDetails },
    };
  }

  /** Appends a tab, at `url`, from a workspace file, or with a file that it is to load. */
  async add(
    url: string,
    from: { file?: LoadedFile; importPath?: string } = {},
  ): Promise<SessionTab> {
    const { file, importPath } = from;
    const tab: SessionTab = {
      id: randomUUID(),
      url,
      data: file?.workspace,
      snapshotFileName: null,
      filePath: file?.path,
      fileDigest: file?.digest,
      importPath,
      destination: file ? "file" : null,
      isDirty: false,
    };
    await this.#replace((state) => ({
      ...state,
      activeId: state.activeId ?? tab.id,
      tabs: [...state.tabs, tab],
    }));
    this.onTabListChange();
    return tab;
  }

  /**
   * Keeps what a tab's page reports, and the file that it was just saved to; nothing for a tab that was closed
   * meanwhile. Fails when that is not on disk yet.
   */
  async checkpoint(id: string, draft: DesktopDraftCheckpoint, file?: BoundFile): Promise<void> {
    const { workspace, isImporting, ...metadata } = draft;
    const isMetadataOnly = workspace === undefined;
    await this.#updateTab(id, (tab) => {
      if (isMetadataOnly && metadata.workspaceId !== tab.workspaceId) {
        throw new Error(t("The workspace changed before its draft metadata could be saved."));
      }
      const isFile = metadata.destination === "file";
      return {
        ...metadata,
        id,
        name: tab.name,
        data: isMetadataOnly ? tab.data : (workspace ?? undefined),
        snapshotFileName: workspace === null ? null : tab.snapshotFileName,
        filePath: isFile ? (file?.path ?? tab.filePath) : undefined,
        fileDigest: isFile ? (file?.digest ?? tab.fileDigest) : undefined,
        importPath: isImporting ? tab.importPath : undefined,
      };
    });
    if (this.#problem) throw this.#problem;
  }

  /** Puts the present content of its file in the place of a tab's draft. */
  reloadFile(id: string, url: string, { digest, workspace }: LoadedFile): Promise<void> {
    const draft = { url, data: workspace, isDirty: false };
    return this.#updateTab(id, (tab) => ({ ...tab, ...draft, fileDigest: digest }));
  }

  /** Names a tab; a blank name takes the custom one away. */
  rename(id: string, name: string): Promise<void> {
    const customName = name.trim() || undefined;
    return this.#updateTab(id, (tab) =>
      tab.name === customName ? tab : { ...tab, name: customName },
    );
  }

  remove(ids: readonly string[]): Promise<void> {
    return this.#replace((state) => withoutTabs(state, (tab) => ids.includes(tab.id)));
  }

  /** Sorts the tabs as listed; those not listed follow in their present order. */
  async reorder(ids: readonly string[]): Promise<void> {
    const place = (tab: SessionTab) => {
      const index = ids.indexOf(tab.id);
      return index < 0 ? ids.length : index;
    };
    await this.#replace((state) => ({
      ...state,
      tabs: state.tabs.toSorted((a, b) => place(a) - place(b)),
    }));
    this.onTabListChange();
  }

  select(id: string): Promise<void> {
    return this.#replace((state) =>
      state.activeId === id || !state.tabs.some((tab) => tab.id === id)
        ? state
        : { ...state, activeId: id },
    );
  }

  /**
   * Moves the session to another server. What is saved on the old one cannot be reached any more:
   * such tabs close, but one with unsaved changes stays as a draft that is saved nowhere.
   */
  setUpstream(upstream: string | null): Promise<void> {
    return this.#replace(async (state) => {
      if (state.upstream === upstream) return state;
      if (state.upstream === null) return { ...state, upstream };
      const { activeId, tabs } = withoutTabs(state, (tab) => isCloudTab(tab) && !tab.isDirty);
      return {
        upstream,
        activeId,
        tabs: await Promise.all(tabs.map((tab) => (isCloudTab(tab) ? this.#detach(tab) : tab))),
      };
    });
  }

  /** Brings tabs away from pages that only an account has: these would ask to sign in again. */
  leaveAccountPages(): Promise<void> {
    const isAccountPage = ({ pageId }: SessionTab) => pageId === "account" || pageId === "quiz";
    return this.#replace((state) => {
      if (!state.tabs.some(isAccountPage)) return state;
      const home = { url: `${EDITOR_ORIGIN}/`, pageId: null };
      const tabs = state.tabs.map((tab) => (isAccountPage(tab) ? { ...tab, ...home } : tab));
      return { ...state, tabs };
    });
  }

  /** Writes whatever is not on disk, or not any more, and fails when it still is not. */
  async save(): Promise<void> {
    await this.#replace((state) => ({ ...state }));
    if (this.#problem) throw this.#problem;
  }

  /** Resolves when every change made so far has ended, well or not. */
  async waitForWrites(): Promise<void> {
    await this.#queue;
  }

  /** Frees a draft from the server that it was saved on. */
  async #detach(tab: SessionTab): Promise<SessionTab> {
    const { workspace } = await this.loadTab(tab);
    const { pathname } = new URL(tab.url);
    const editorMode = parseEditorPath(pathname)?.editorMode;
    const local = {
      ...tab,
      url: EDITOR_ORIGIN + createEditorPath({ editorMode }),
      destination: null,
      workspaceTitle: undefined,
    };
    if (!workspace || !("permalink" in workspace)) return local;
    const { permalink, userDetails, libraryDetails, ...data } = workspace;
    return { ...local, data };
  }

  async #updateTab(id: string, update: (tab: SessionTab) => SessionTab): Promise<void> {
    let isListChange = false;
    await this.#replace((state) => {
      const before = state.tabs.find((tab) => tab.id === id);
      if (!before) return state;
      const after = update(before);
      if (after === before) return state;
      isListChange = after.name !== before.name || after.filePath !== before.filePath;
      return { ...state, tabs: state.tabs.map((tab) => (tab === before ? after : tab)) };
    });
    if (isListChange) this.onTabListChange();
  }

  /** Appends a change to the queue; one that gives the same state writes nothing new. */
  #replace(change: Change): Promise<void> {
    const result = this.#queue.then(async () => {
      this.#state = await change(this.#state);
      if (this.#state !== this.#written) await this.#write();
    });
    this.#queue = result.catch(() => {});
    return result;
  }

  async #write(): Promise<void> {
    const { state, error } = await this.#persistence.write(this.#state);
    this.#state = state;
    if (error === null) {
      this.#written = state;
      this.#problem = null;
      this.#unwritten.finish(this);
    } else {
      this.#problem = explainUnsavedDraft(error);
      this.#unwritten.add(this, this.#problem, () => this.#replace((newest) => newest));
    }
  }
}

export function explainUnsavedDraft(cause: unknown): Error {
  const advice = t("Unable to save the local draft. Keep this tab open and export your work.");
  return new Error(`${advice} ${explainError(cause)}`, { cause });
}

/** Tells whether the tab shows a workspace that is saved on the server. */
function isCloudTab({ destination, url }: SessionTab): boolean {
  if (destination !== null) return destination === "cloud";
  return Boolean(parseEditorPath(new URL(url).pathname)?.permalink);
}

/**
 * The state without some tabs. When the active one goes, the next tab to its right takes its
 * place, or else the last one to its left.
 */
function withoutTabs(state: SessionState, remove: (tab: SessionTab) => boolean): SessionState {
  const active = state.tabs.findIndex((tab) => tab.id === state.activeId);
  const isKept = (tab: SessionTab) => !remove(tab);
  const before = state.tabs.slice(0, active).filter(isKept);
  const after = state.tabs.slice(active).filter(isKept);
  const next = after[0] ?? before.at(-1);
  return { ...state, activeId: next?.id ?? null, tabs: [...before, ...after] };
}
