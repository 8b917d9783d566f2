import { randomUUID } from "node:crypto";
import { copyFileSync, existsSync, mkdirSync, readdirSync, writeFileSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import { DraftFiles } from "./draft-files.ts";
import { getIndexPath, hasIndex, readIndex } from "./session-index.ts";

/** What follows the session's path in the name of a folder that keeps a damaged one. */
const PRESERVED = ".unreadable-";

/** A file in such a folder, which tells that its drafts are in the session again. */
const TAKEN_BACK = "taken-back";

/** Keeps all files of a session under another name as well, and gives that path. */
export function preserveSession(folder: string): string {
  const preserved = folder + PRESERVED + randomUUID();
  mkdirSync(preserved, { mode: 0o700 });
  // Its drafts stay where they are as well.
  writeFileSync(join(preserved, TAKEN_BACK), "");
  if (hasIndex(folder)) copyFileSync(getIndexPath(folder), getIndexPath(preserved));
  new DraftFiles(folder).copyTo(preserved);
  return preserved;
}

/**
 * Older versions move a session away when its index is damaged, and begin an empty one. Brings the
 * drafts back from there, once.
 */
export function takeBackDrafts(folder: string): void {
  const [parent, prefix] = [dirname(folder), basename(folder) + PRESERVED];
  try {
    for (const name of existsSync(parent) ? readdirSync(parent) : []) {
      const preserved = join(parent, name);
      const note = join(preserved, TAKEN_BACK);
      if (!name.startsWith(prefix) || existsSync(note)) continue;
      if (isDamaged(preserved)) new DraftFiles(preserved).copyTo(folder);
      writeFileSync(note, "");
    }
  } catch (error) {
    console.warn("The drafts of a damaged session cannot be taken back.", error);
  }
}

function isDamaged(folder: string): boolean {
  try {
    readIndex(folder);
    return false;
  } catch {
    return true;
  }
}
