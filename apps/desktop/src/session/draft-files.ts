import { createHash } from "node:crypto";
import { copyFileSync, existsSync, linkSync, mkdirSync, readdirSync, statSync } from "node:fs";
import { link, mkdir, readdir, rm } from "node:fs/promises";
import { join } from "node:path";
import {
  check,
  type DesktopWorkspace,
  desktopWorkspaceSchema,
  markVersion,
} from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { openContent } from "../files/open-content.ts";
import { parseJson, readTextFile } from "../files/storage.ts";
import { createDraftName, haveSameContent, isDraftName } from "./draft-name.ts";
import { toJsonPieces } from "./json-pieces.ts";
import type { SessionTab } from "./session-records.ts";
import { writeAgain } from "./write-again.ts";

/** The files of the drafts. None is ever changed: a new draft gets a file of its own. */
export class DraftFiles {
  readonly folder: string;
  /**
   * Has a second name for each draft, where the disk knows second names. An older version deletes, when
   * it starts, every draft that the index doesn't name, also those of another computer's tabs.
   */
  readonly #kept: string;

  constructor(session: string) {
    this.folder = join(session, "drafts");
    this.#kept = join(session, "kept");
  }

  has(name: string): boolean {
    return existsSync(join(this.folder, name));
  }

  /** The names of all drafts, those written last first, and what a killed program left half-written. */
  async list(): Promise<{ names: string[]; unfinished: string[] }> {
    await nameTwice(this.#kept, this.folder);
    const files = existsSync(this.folder) ? await readdir(this.folder) : [];
    const times = new Map<string, number>();
    for (const name of files.filter(isDraftName)) {
      // Another program may just have deleted it.
      const stats = statSync(join(this.folder, name), { throwIfNoEntry: false });
      if (stats) times.set(name, stats.mtimeMs);
    }
    const names = [...times.keys()].sort((a, b) => (times.get(b) ?? 0) - (times.get(a) ?? 0));
    const isUnfinished = (name: string) =>
      name.endsWith(".tmp") && isDraftName(name.slice(0, -".tmp".length));
    return { names, unfinished: files.filter(isUnfinished) };
  }

  /** Sees to it that all drafts have their second name. */
  protect(): Promise<void> {
    return nameTwice(this.folder, this.#kept);
  }

  async read(name: string): Promise<DesktopWorkspace> {
    const path = join(this.folder, name);
    const workspace = openContent(parseJson(await readTextFile(path)));
    if (check(desktopWorkspaceSchema, workspace)) return workspace;
    throw new Error(`${t("The saved draft contains an invalid workspace.")}\n\n${path}`);
  }

  /** Writes the draft with which a tab goes on, unless it has the same already, and gives its name. */
  async write({ id, snapshotFileName }: SessionTab, workspace: DesktopWorkspace): Promise<string> {
    const pieces: Buffer[] = [];
    const hash = createHash("sha256");
    let size = 0;
    for await (const piece of toJsonPieces(markVersion(workspace))) {
      pieces.push(piece);
      hash.update(piece);
      size += piece.length;
    }
    const next = createDraftName(id, snapshotFileName, hash.digest("hex"));
    const isSame = snapshotFileName !== null && haveSameContent(snapshotFileName, next);
    const name = isSame ? snapshotFileName : next;
    const path = join(this.folder, name);
    // A file of another size was damaged; its name alone would not tell.
    if (isSame && statSync(path, { throwIfNoEntry: false })?.size === size) return name;
    try {
      await writeAgain(path, pieces);
    } catch (error) {
      // On a full disk the part that was written takes the room of the next attempt.
      await rm(`${path}.tmp`, { force: true }).catch(() => {});
      throw error;
    }
    const second = join(this.#kept, name);
    await mkdir(this.#kept, { recursive: true })
      .then(() => rm(second, { force: true }))
      .then(() => link(path, second))
      .catch(() => {});
    return name;
  }

  async remove(name: string): Promise<void> {
    // In this order: what is missing among the drafts is taken from the other folder.
    await rm(join(this.#kept, name), { force: true });
    await rm(join(this.folder, name), { force: true });
  }

  copyTo(session: string): void {
    if (!existsSync(this.folder)) return;
    const { folder } = new DraftFiles(session);
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    for (const name of readdirSync(this.folder).filter(isDraftName)) {
      const [from, to] = [join(this.folder, name), join(folder, name)];
      if (existsSync(to)) continue;
      try {
        // As good as a copy, and it needs no room.
        linkSync(from, to);
      } catch {
        copyFileSync(from, to);
      }
    }
  }
}

/** Gives the drafts in one folder their name in the other. */
async function nameTwice(from: string, to: string): Promise<void> {
  if (!existsSync(from)) return;
  await mkdir(to, { recursive: true });
  for (const name of (await readdir(from)).filter(isDraftName)) {
    if (!existsSync(join(to, name))) await link(join(from, name), join(to, name)).catch(() => {});
  }
}
