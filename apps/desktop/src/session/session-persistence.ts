import { createHash, randomUUID } from "node:crypto";
import { cpSync, existsSync, readFileSync, renameSync, statSync } from "node:fs";
import { readdir, rm } from "node:fs/promises";
import { join } from "node:path";
import {
  check,
  type DesktopWorkspace,
  desktopWorkspaceSchema,
  markVersion,
} from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { openContent } from "../files/open-content.ts";
import { atomicWriteAsync, parseJson, readTextFile } from "../files/storage.ts";
import { toJsonPieces } from "./json-pieces.ts";
import { OpeningNote } from "./opening-note.ts";
import {
  manifestSchema,
  SESSION_VERSION,
  type SessionState,
  type SessionTab,
  storedTabSchema,
} from "./session-records.ts";

/**
 * The session folder: the index of the tabs, and one file for each distinct draft. A draft is on
 * disk before the index names it, and stays until an index without it is there, so that whatever
 * ends the process leaves an index whose drafts all exist.
 */
export class SessionPersistence {
  readonly opening: OpeningNote;
  readonly #path: string;
  readonly #drafts: string;
  /** The drafts that the last write left on disk; null when that must be looked up. */
  #committed: ReadonlySet<string> | null = null;

  constructor(path: string) {
    this.#path = path;
    this.#drafts = join(path, "drafts");
    this.opening = new OpeningNote(join(path, "opening"));
  }

  /**
   * Gives the saved session, or null when there is none; throws when it cannot be used. A damaged tab
   * is left out, and `isWhole` is false then.
   */
  read(): { state: SessionState; isWhole: boolean } | null {
    const index = join(this.#path, "index.json");
    if (!existsSync(index)) {
      if (existsSync(this.#drafts)) throw new Error("There are drafts, but no index of them.");
      return null;
    }
    const manifest: unknown = JSON.parse(readFileSync(index, "utf8"));
    if (!check(manifestSchema, manifest)) throw new Error("The index has an unknown form.");
    const tabs = new Map<string, SessionTab>();
    for (const tab of manifest.tabs) {
      if (check(storedTabSchema, tab) && !tabs.has(tab.id)) tabs.set(tab.id, tab);
    }
    const { upstream, activeId } = manifest;
    const [firstId = null] = tabs.keys();
    const isActiveKnown = activeId !== null && tabs.has(activeId);
    return {
      state: { upstream, activeId: isActiveKnown ? activeId : firstId, tabs: [...tabs.values()] },
      isWhole: tabs.size === manifest.tabs.length,
    };
  }

  /** Keeps the whole folder under another name, so that nothing in it is lost, and gives that path. */
  preserveSession(way: "move" | "copy"): string {
    const preserved = `${this.#path}.unreadable-${randomUUID()}`;
    if (way === "move") renameSync(this.#path, preserved);
    else cpSync(this.#path, preserved, { recursive: true });
    return preserved;
  }

  async loadSnapshot(name: string): Promise<DesktopWorkspace> {
    const path = join(this.#drafts, name);
    const workspace = openContent(parseJson(await readTextFile(path)));
    if (check(desktopWorkspaceSchema, workspace)) return workspace;
    throw new Error(`${t("The saved draft contains an invalid workspace.")}\n\n${path}`);
  }

  /** Writes new drafts and the index, and gives the state as it now is on disk. */
  async write(state: SessionState): Promise<SessionState> {
    const committed = this.#committed;
    this.#committed = null;
    const tabs: SessionTab[] = [];
    for (const { data, ...tab } of state.tabs) {
      tabs.push(data ? { ...tab, snapshotFileName: await this.#writeSnapshot(data) } : tab);
    }
    const { upstream, activeId } = state;
    const index = { upstream, activeId, tabs, version: SESSION_VERSION };
    await atomicWriteAsync(join(this.#path, "index.json"), JSON.stringify(index));

    const named = new Set(tabs.flatMap((tab) => tab.snapshotFileName ?? []));
    try {
      await this.#removeUnused(named, committed ?? (await this.#listSnapshots()));
      this.#committed = named;
    } catch (error) {
      console.warn("Unable to remove unused desktop draft files.", error);
    }
    return { upstream, activeId, tabs };
  }

  async #writeSnapshot(workspace: DesktopWorkspace): Promise<string> {
    const pieces: Buffer[] = [];
    const hash = createHash("sha256");
    let size = 0;
    for await (const piece of toJsonPieces(markVersion(workspace))) {
      pieces.push(piece);
      hash.update(piece);
      size += piece.length;
    }
    const name = `${hash.digest("hex")}.json`;
    const path = join(this.#drafts, name);
    const present = statSync(path, { throwIfNoEntry: false });
    // A file of another size was damaged; its name alone would not tell.
    if (present?.size !== size) await atomicWriteAsync(path, pieces);
    return name;
  }

  async #listSnapshots(): Promise<string[]> {
    if (!existsSync(this.#drafts)) return [];
    const entries = await readdir(this.#drafts, { withFileTypes: true });
    return entries
      .filter((entry) => entry.isFile() && /\.json(\.tmp)?$/.test(entry.name))
      .map((entry) => entry.name);
  }

  async #removeUnused(used: ReadonlySet<string>, present: Iterable<string>): Promise<void> {
    for (const name of present) {
      if (!used.has(name)) await rm(join(this.#drafts, name), { force: true });
    }
  }
}
