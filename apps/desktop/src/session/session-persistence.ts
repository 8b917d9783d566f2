import { createHash, randomUUID } from "node:crypto";
import {
  copyFileSync,
  existsSync,
  linkSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { link, mkdir, readdir, rm, stat } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import type { FileContents } from "@sievelab/desktop-host";
import {
  check,
  type DesktopWorkspace,
  desktopWorkspaceSchema,
  markVersion,
} from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { openContent } from "../files/open-content.ts";
import { atomicWriteAsync, parseJson, readTextFile } from "../files/storage.ts";
import { ignoreMissing } from "../files/workspace-file.ts";
import { createDraftName, haveSameContent, isDraftName, readDraftName } from "./draft-name.ts";
import { toJsonPieces } from "./json-pieces.ts";
import { matchDrafts } from "./match-drafts.ts";
import { OpeningNote } from "./opening-note.ts";
import {
  getDrafts,
  type Manifest,
  manifestSchema,
  SESSION_VERSION,
  type SessionState,
  type SessionTab,
  storedTabSchema,
} from "./session-records.ts";

/** What follows the session's path in the name of a folder that keeps a damaged one. */
const PRESERVED = ".unreadable-";

/** A file in such a folder, which tells that its drafts are in the session again. */
const TAKEN_BACK = "taken-back";

/**
 * The session folder: the index of the tabs, and one file for each draft. No file is ever changed: a new
 * draft gets a file of its own, and the program deletes the one before once the index names the new one.
 * It deletes only what it wrote or opened itself, so that whatever else lies in the folder, from a backup
 * or from another computer, is there at the next start.
 */
export class SessionPersistence {
  readonly opening: OpeningNote;
  readonly #path: string;
  readonly #index: string;
  readonly #drafts: string;
  /**
   * Has a second name for each draft. An older version deletes, when it starts, every draft that the
   * index doesn't name, also those of another computer's tabs.
   */
  readonly #kept: string;
  /** The drafts that are this program's to delete as soon as no tab has them. */
  readonly #own = new Set<string>();
  /** The tabs that this program has or had. */
  readonly #knownTabs = new Set<string>();

  constructor(path: string) {
    this.#path = path;
    this.#index = join(path, "index.json");
    this.#drafts = join(path, "drafts");
    this.#kept = join(path, "kept");
    this.opening = new OpeningNote(join(path, "opening"));
  }

  /**
   * Gives what the index says, or null when there is no session; throws when it cannot be used. A
   * damaged tab is left out, and `isWhole` is false then.
   */
  read(): { state: SessionState; isWhole: boolean } | null {
    if (!existsSync(this.#index)) {
      if (existsSync(this.#drafts)) throw new Error("There are drafts, but no index of them.");
      return null;
    }
    const { upstream, activeId, tabs } = this.#readManifest();
    const sound = takeSoundTabs(tabs);
    const isActiveKnown = sound.some((tab) => tab.id === activeId);
    return {
      state: { upstream, activeId: isActiveKnown ? activeId : (sound[0]?.id ?? null), tabs: sound },
      isWhole: sound.length === tabs.length,
    };
  }

  /** Keeps all files of the session under another name as well, and gives that path. */
  preserveSession(): string {
    const preserved = this.#path + PRESERVED + randomUUID();
    mkdirSync(preserved, { mode: 0o700 });
    // Its drafts stay where they are as well.
    writeFileSync(join(preserved, TAKEN_BACK), "");
    if (existsSync(this.#index)) copyFileSync(this.#index, join(preserved, "index.json"));
    copyDrafts(this.#drafts, join(preserved, "drafts"));
    return preserved;
  }

  /**
   * Older versions move a session away when its index is damaged, and begin an empty one. Brings the
   * drafts back from there, once.
   */
  #takeBackDrafts(): void {
    const [parent, prefix] = [dirname(this.#path), basename(this.#path) + PRESERVED];
    for (const folder of existsSync(parent) ? readdirSync(parent) : []) {
      const note = join(parent, folder, TAKEN_BACK);
      if (!folder.startsWith(prefix) || existsSync(note)) continue;
      const preserved = new SessionPersistence(join(parent, folder));
      if (preserved.#isDamaged()) copyDrafts(preserved.#drafts, this.#drafts);
      writeFileSync(note, "");
    }
  }

  #isDamaged(): boolean {
    try {
      this.read();
      return false;
    } catch {
      return true;
    }
  }

  /** Gives each tab the newest of its drafts, and in `found` a tab to each draft that has none. */
  async matchDrafts(
    saved: readonly SessionTab[],
  ): Promise<{ tabs: SessionTab[]; found: SessionTab[] }> {
    try {
      this.#takeBackDrafts();
    } catch (error) {
      console.warn("The drafts of a damaged session cannot be taken back.", error);
    }
    const { names, unfinished } = await this.#listDrafts();
    await this.#completeNames(this.#drafts, this.#kept);
    const read = (name: string) =>
      this.#readDraft(name).catch((error) => {
        console.warn("A draft that no tab has cannot be read.", error);
        return null;
      });
    const { tabs, found, needless } = await matchDrafts(saved, names, read);
    for (const { id } of saved) this.#knownTabs.add(id);
    for (const name of [...getDrafts(tabs), ...needless, ...unfinished]) this.#own.add(name);
    return { tabs, found };
  }

  async loadSnapshot(name: string): Promise<DesktopWorkspace> {
    const workspace = await this.#readDraft(name).catch(ignoreMissing);
    if (workspace) return workspace;
    const { tab, stamp } = readDraftName(name);
    const { names } = await this.#listDrafts();
    // Another program that uses the folder may have gone on with the tab.
    const isNext = (other: string) => {
      const draft = readDraftName(other);
      return !this.#own.has(other) && (draft.tab === tab || draft.previous === stamp);
    };
    const next = names.includes(name) ? name : names.find(isNext);
    if (next) return this.#readDraft(next);
    throw new Error(
      t(
        "The draft of this tab is missing. Once it is back in its folder, the tab opens again:\n{1}",
        this.#drafts,
      ),
    );
  }

  /** Writes new drafts and the index, and gives the state as it now is on disk. */
  async write(state: SessionState): Promise<SessionState> {
    const { upstream, activeId } = state;
    const tabs: SessionTab[] = [];
    try {
      for (const { data, ...tab } of state.tabs) {
        tabs.push(data ? { ...tab, snapshotFileName: await this.#writeDraft(tab, data) } : tab);
      }
      await this.#writeIndex({ upstream, activeId, tabs });
    } catch (error) {
      // Whoever tries again may have a newer draft by then.
      const before = getDrafts(state.tabs);
      await this.#remove([...getDrafts(tabs)].filter((name) => !before.has(name)));
      throw error;
    }
    return { upstream, activeId, tabs };
  }

  async #writeIndex(state: SessionState): Promise<void> {
    for (const { id } of state.tabs) this.#knownTabs.add(id);
    const tabs = this.#mergeTabs(state.tabs);
    await writeAgain(this.#index, JSON.stringify({ ...state, tabs, version: SESSION_VERSION }));
    const named = getDrafts(state.tabs);
    for (const name of named) this.#own.add(name);
    await this.#remove([...this.#own].filter((name) => !named.has(name)));
  }

  /** Heeds what other programs have done to the index since this one began: opened tabs, or closed them. */
  #mergeTabs(own: readonly SessionTab[]): SessionTab[] {
    const present = this.#readPresentTabs();
    const hasDraft = ({ snapshotFileName }: SessionTab) =>
      snapshotFileName === null || existsSync(join(this.#drafts, snapshotFileName));
    return [
      ...own.filter((tab) => present.some(({ id }) => id === tab.id) || hasDraft(tab)),
      ...present.filter((tab) => !this.#knownTabs.has(tab.id) && hasDraft(tab)),
    ];
  }

  #readPresentTabs(): SessionTab[] {
    try {
      return takeSoundTabs(this.#readManifest().tabs);
    } catch {
      return [];
    }
  }

  #readManifest(): Manifest {
    const manifest: unknown = JSON.parse(readFileSync(this.#index, "utf8"));
    if (check(manifestSchema, manifest)) return manifest;
    throw new Error("The index has an unknown form.");
  }

  async #readDraft(name: string): Promise<DesktopWorkspace> {
    const path = join(this.#drafts, name);
    const workspace = openContent(parseJson(await readTextFile(path)));
    if (check(desktopWorkspaceSchema, workspace)) return workspace;
    throw new Error(`${t("The saved draft contains an invalid workspace.")}\n\n${path}`);
  }

  async #writeDraft(
    { id, snapshotFileName }: SessionTab,
    workspace: DesktopWorkspace,
  ): Promise<string> {
    const pieces: Buffer[] = [];
    const hash = createHash("sha256");
    let size = 0;
    for await (const piece of toJsonPieces(markVersion(workspace))) {
      pieces.push(piece);
      hash.update(piece);
      size += piece.length;
    }
    const name = createDraftName(id, snapshotFileName, hash.digest("hex"));
    if (snapshotFileName && haveSameContent(snapshotFileName, name)) {
      const present = statSync(join(this.#drafts, snapshotFileName), { throwIfNoEntry: false });
      // A file of another size was damaged; its name alone would not tell.
      if (present?.size === size) return snapshotFileName;
    }
    const path = join(this.#drafts, name);
    try {
      await writeAgain(path, pieces);
    } catch (error) {
      // On a full disk the part that was written takes the room of the next attempt.
      await rm(`${path}.tmp`, { force: true }).catch(() => {});
      throw error;
    }
    await mkdir(this.#kept, { recursive: true });
    await link(path, join(this.#kept, name)).catch(() => {});
    return name;
  }

  /** The names of all drafts, those written last first, and what a killed program left half-written. */
  async #listDrafts(): Promise<{ names: string[]; unfinished: string[] }> {
    await this.#completeNames(this.#kept, this.#drafts);
    const files = existsSync(this.#drafts) ? await readdir(this.#drafts) : [];
    const times = new Map<string, number>();
    for (const name of files.filter(isDraftName)) {
      times.set(name, (await stat(join(this.#drafts, name))).mtimeMs);
    }
    const names = [...times.keys()].sort((a, b) => (times.get(b) ?? 0) - (times.get(a) ?? 0));
    const unfinished = files.filter(
      (name) => isDraftName(name.replace(/\.tmp$/, "")) && !times.has(name),
    );
    return { names, unfinished };
  }

  /** Gives the drafts in one folder their name in the other; some disks know no second names. */
  async #completeNames(from: string, to: string): Promise<void> {
    if (!existsSync(from)) return;
    await mkdir(to, { recursive: true });
    for (const name of (await readdir(from)).filter(isDraftName)) {
      if (!existsSync(join(to, name))) await link(join(from, name), join(to, name)).catch(() => {});
    }
  }

  /** What cannot be removed now is tried again at the next write. */
  async #remove(names: Iterable<string>): Promise<void> {
    for (const name of names) {
      try {
        // In this order: a name that is missing among the drafts is taken from here.
        await rm(join(this.#kept, name), { force: true });
        await rm(join(this.#drafts, name), { force: true });
        this.#own.delete(name);
      } catch (error) {
        console.warn("Unable to remove unused desktop draft files.", error);
        this.#own.add(name);
      }
    }
  }
}

/** Leaves out what is damaged, and all but the first tab of an id. */
function takeSoundTabs(stored: readonly unknown[]): SessionTab[] {
  const tabs = new Map<string, SessionTab>();
  for (const tab of stored) {
    if (check(storedTabSchema, tab) && !tabs.has(tab.id)) tabs.set(tab.id, tab);
  }
  return [...tabs.values()];
}

/**
 * Writes a file, and once more if its temporary one went away meanwhile: another program that uses the
 * folder wrote its own index, or took it for what a killed one left.
 */
async function writeAgain(path: string, contents: FileContents): Promise<void> {
  try {
    await atomicWriteAsync(path, contents);
  } catch (error) {
    if (!(error instanceof Error && "code" in error && error.code === "ENOENT")) throw error;
    await atomicWriteAsync(path, contents);
  }
}

/** No draft is ever changed in place: a second name for it is as good as a copy. */
function copyDrafts(from: string, to: string): void {
  if (!existsSync(from)) return;
  mkdirSync(to, { recursive: true, mode: 0o700 });
  for (const name of readdirSync(from).filter(isDraftName)) {
    if (existsSync(join(to, name))) continue;
    try {
      linkSync(join(from, name), join(to, name));
    } catch {
      copyFileSync(join(from, name), join(to, name));
    }
  }
}
