import { join } from "node:path";
import type { DesktopWorkspace } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { ignoreMissing } from "../files/workspace-file.ts";
import { DraftFiles } from "./draft-files.ts";
import { readDraftName } from "./draft-name.ts";
import { matchDrafts } from "./match-drafts.ts";
import { OpeningNote } from "./opening-note.ts";
import { getIndexPath, readIndex } from "./session-index.ts";
import {
  getDrafts,
  SESSION_VERSION,
  type SessionState,
  type SessionTab,
} from "./session-records.ts";
import { writeAgain } from "./write-again.ts";

/**
 * The session folder: the index of the tabs, and one file for each draft. A draft is on disk before the
 * index names it, and is deleted once the index names another in its place. The program deletes only what
 * it wrote or opened itself: whatever else lies in the folder, from a backup or from another computer, is
 * found at the next start.
 */
export class SessionPersistence {
  readonly opening: OpeningNote;
  readonly #path: string;
  readonly #drafts: DraftFiles;
  /** The drafts that are this program's to delete as soon as no tab has them. */
  readonly #own = new Set<string>();
  /** The files that this program wrote, by the drafts in them. */
  readonly #names = new WeakMap<DesktopWorkspace, string>();
  /** The tabs that this program has or had, as the index last named them. */
  readonly #knownTabs = new Map<string, SessionTab>();

  constructor(path: string) {
    this.#path = path;
    this.#drafts = new DraftFiles(path);
    this.opening = new OpeningNote(join(path, "opening"));
  }

  /** Gives each tab the newest of its drafts, and in `found` a tab to each draft that has none. */
  async matchDrafts(
    saved: readonly SessionTab[],
  ): Promise<{ tabs: SessionTab[]; found: SessionTab[] }> {
    const { names, unfinished } = await this.#drafts.list();
    await this.#drafts.protect();
    const read = (name: string) =>
      this.#drafts.read(name).catch((error) => {
        console.warn("A draft that no tab has cannot be read.", error);
        return null;
      });
    const { tabs, found, needless } = await matchDrafts(saved, names, read);
    for (const tab of saved) this.#knownTabs.set(tab.id, tab);
    for (const name of [...getDrafts(tabs), ...needless, ...unfinished]) this.#own.add(name);
    return { tabs, found };
  }

  async loadSnapshot(name: string): Promise<DesktopWorkspace> {
    const workspace = await this.#drafts.read(name).catch(ignoreMissing);
    if (workspace) return workspace;
    const { tab, stamp } = readDraftName(name);
    const { names } = await this.#drafts.list();
    // Another program that uses the folder may have gone on with the tab.
    const isNext = (other: string) => {
      const draft = readDraftName(other);
      return !this.#own.has(other) && (draft.tab === tab || draft.previous === stamp);
    };
    const next = names.includes(name) ? name : names.find(isNext);
    if (next) return this.#drafts.read(next);
    throw new Error(
      t(
        "The draft of this tab is missing. Once it is back in its folder, the tab opens again:\n{1}",
        this.#drafts.folder,
      ),
    );
  }

  /** Writes new drafts and the index. Gives the state, and why not all of it is on disk; null when it is. */
  async write(state: SessionState): Promise<{ state: SessionState; error: unknown }> {
    const tabs: SessionTab[] = [];
    let error: unknown = null;
    for (const tab of state.tabs) {
      try {
        tabs.push(await this.#writeDraft(tab));
      } catch (reason) {
        // The others may find room.
        error = reason;
        tabs.push(tab);
      }
    }
    try {
      await this.#writeIndex({ ...state, tabs });
    } catch (reason) {
      // Whoever tries again may have a newer draft by then.
      const before = getDrafts(state.tabs);
      await this.#remove([...getDrafts(tabs)].filter((name) => !before.has(name)));
      return { state, error: reason };
    }
    return { state: { ...state, tabs }, error };
  }

  /** Writes a draft that is not there: it may be new, or somebody has put back the folder of an earlier day. */
  async #writeDraft(tab: SessionTab): Promise<SessionTab> {
    const { data, snapshotFileName } = tab;
    if (!data || (this.#isWritten(tab) && (await this.#isKept(snapshotFileName)))) return tab;
    const name = await this.#drafts.write(tab, data);
    this.#names.set(data, name);
    return { ...tab, snapshotFileName: name };
  }

  #isWritten({ data, snapshotFileName }: SessionTab): boolean {
    return !data || this.#names.get(data) === snapshotFileName;
  }

  /** Whether a draft is there, or another program that uses the folder has replaced it. */
  async #isKept(name: string | null): Promise<boolean> {
    if (name === null || this.#drafts.has(name)) return true;
    const { stamp } = readDraftName(name);
    const { names } = await this.#drafts.list();
    return names.some((other) => readDraftName(other).previous === stamp);
  }

  async #writeIndex(state: SessionState): Promise<void> {
    // A tab whose draft is not on disk stays as the index has it: the two belong together.
    const own = state.tabs.map((tab) => {
      const { data: _, ...stored } = tab;
      return this.#isWritten(tab) ? stored : (this.#knownTabs.get(tab.id) ?? stored);
    });
    const manifest = { ...state, tabs: this.#mergeTabs(own), version: SESSION_VERSION };
    await writeAgain(getIndexPath(this.#path), JSON.stringify(manifest));
    for (const tab of own) this.#knownTabs.set(tab.id, tab);
    const named = getDrafts([...state.tabs, ...own]);
    for (const name of named) this.#own.add(name);
    await this.#remove([...this.#own].filter((name) => !named.has(name)));
  }

  /** Heeds what other programs have done to the index since this one began: opened tabs, or closed them. */
  #mergeTabs(own: readonly SessionTab[]): SessionTab[] {
    const present = this.#readPresentTabs();
    const hasDraft = ({ snapshotFileName }: SessionTab) =>
      snapshotFileName === null || this.#drafts.has(snapshotFileName);
    return [
      ...own.filter((tab) => present.some(({ id }) => id === tab.id) || hasDraft(tab)),
      ...present.filter((tab) => !this.#knownTabs.has(tab.id) && hasDraft(tab)),
    ];
  }

  #readPresentTabs(): readonly SessionTab[] {
    try {
      return readIndex(this.#path).state.tabs;
    } catch {
      return [];
    }
  }

  /** What cannot be removed now is tried again at the next write. */
  async #remove(names: Iterable<string>): Promise<void> {
    for (const name of names) {
      try {
        await this.#drafts.remove(name);
        this.#own.delete(name);
      } catch (error) {
        console.warn("Unable to remove unused desktop draft files.", error);
        this.#own.add(name);
      }
    }
  }
}
