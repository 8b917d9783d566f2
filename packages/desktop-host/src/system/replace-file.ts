import {
  closeSync,
  existsSync,
  fsyncSync,
  mkdirSync,
  openSync,
  renameSync,
  type WriteFileOptions,
  writeFileSync,
} from "node:fs";
import { mkdir, open, rename, writeFile } from "node:fs/promises";
import { dirname } from "node:path";

/**
 * Flushed, or a power failure after the renaming could leave an empty file. Only the user may read
 * what the application keeps for itself.
 */
const temporary = { mode: 0o600, flush: true } satisfies WriteFileOptions;

/** Whole, or in pieces that follow one another. */
export type FileContents = string | Uint8Array | readonly Uint8Array[];

/**
 * Replaces a file so that it holds either its old content or all of the new one, whatever ends the
 * program or the computer meanwhile. Makes its folder if need be.
 */
export async function replaceFile(path: string, contents: FileContents): Promise<void> {
  await mkdir(dirname(path), { recursive: true });
  await writeFile(`${path}.tmp`, contents, temporary);
  await renameForGood(`${path}.tmp`, path);
}

/** Renames a file so that a power failure cannot bring the old name back. */
export async function renameForGood(from: string, to: string): Promise<void> {
  await rename(from, to);
  const folder = await open(dirname(to));
  try {
    await folder.sync();
  } finally {
    await folder.close();
  }
}

/** The same as `replaceFile`, for the few small files that cannot wait. */
export function replaceFileNow(path: string, contents: string | Uint8Array): void {
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(`${path}.tmp`, contents, temporary);
  renameSync(`${path}.tmp`, path);
  const folder = openSync(dirname(path), "r");
  try {
    fsyncSync(folder);
  } finally {
    closeSync(folder);
  }
}

/** Gives a file a name that nothing has yet, so that another can take its place, and answers that name. */
export function setAside(path: string): string {
  for (let number = 1; ; number++) {
    const preserved = `${path}.unreadable-${number}`;
    if (existsSync(preserved)) continue;
    renameSync(path, preserved);
    return preserved;
  }
}

/** Whether a failure says that there is no such file. */
export function isMissing(error: unknown): boolean {
  return error instanceof Error && "code" in error && error.code === "ENOENT";
}
