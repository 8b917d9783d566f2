import { randomBytes } from "node:crypto";
import { readFileSync, rmSync, writeFileSync } from "node:fs";
import { mkdir, rm } from "node:fs/promises";
import { basename, join } from "node:path";

const PREFIX = ".sievelab-export-";

/** Makes folders beside the user's files that go again, also when the program is killed meanwhile. */
export class TemporaryFolder {
  /** Names the folder that is in use. */
  readonly #note: string;

  /** Removes what an earlier start left behind. */
  constructor(profileFolder: string) {
    this.#note = join(profileFolder, "unfinished-save");
    try {
      const left = readFileSync(this.#note, "utf8");
      rmSync(this.#note);
      // The start does not wait for a disk that may not answer.
      if (basename(left).startsWith(PREFIX)) {
        rm(left, { recursive: true, force: true }).catch(() => {});
      }
    } catch {
      // Nothing was left, or its disk is gone.
    }
  }

  /** Gives `action` a new folder inside another one; only one at a time is remembered. */
  async use<Result>(parent: string, action: (folder: string) => Promise<Result>): Promise<Result> {
    const folder = join(parent, PREFIX + randomBytes(3).toString("hex"));
    // First, so that there is no moment at which a kill leaves an unknown folder.
    this.#remember(folder);
    try {
      await mkdir(folder, { mode: 0o700 });
      return await action(folder);
    } finally {
      // What the action wrote is in its place: a folder that stays makes no failure of it.
      await rm(folder, { recursive: true, force: true }).then(
        () => this.#remember(null),
        (error) => console.warn("A temporary folder stays until the next start.", error),
      );
    }
  }

  #remember(folder: string | null): void {
    try {
      if (folder === null) rmSync(this.#note, { force: true });
      else writeFileSync(this.#note, folder, { mode: 0o600 });
    } catch {
      // The user's file may lie on a disk that has room.
    }
  }
}
