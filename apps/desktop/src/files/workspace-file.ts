import { createHash } from "node:crypto";
import type { Stats } from "node:fs";
import {
  access,
  chmod,
  chown,
  constants,
  type FileHandle,
  lstat,
  open,
  realpath,
  stat,
  writeFile,
} from "node:fs/promises";
import { basename, dirname, extname, join } from "node:path";
import { renameForGood } from "@sievelab/desktop-host";
import {
  CONTENT_VERSION,
  check,
  type DesktopEditorContent,
  desktopEditorContentSchema,
} from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import * as v from "valibot";
import { explainWriteErrors } from "./file-errors.ts";
import { openContent } from "./open-content.ts";
import { parseJson, readTextFile } from "./storage.ts";
import type { TemporaryFolder } from "./temporary-folder.ts";
import { withAnswer } from "./with-answer.ts";

export const WORKSPACE_EXTENSION = "svlb";
const WORKSPACE_FORMAT = "sievelab-workspace";

/**
 * The largest workspace file that is opened or written, in bytes. Beyond it the text would come
 * near the longest string that there can be, and reading it would halt the whole application.
 */
const MAX_WORKSPACE_FILE_BYTES = 256 * 1024 * 1024;

const workspaceFileSchema = v.strictObject({
  format: v.literal(WORKSPACE_FORMAT),
  version: v.pipe(v.number(), v.integer(), v.minValue(1)),
  workspace: v.looseObject({}),
});

export function isWorkspaceFilePath(path: string): boolean {
  return extname(path).toLowerCase() === `.${WORKSPACE_EXTENSION}`;
}

/**
 * Gives the real path behind a path to a workspace file, which need not exist yet. Only real paths
 * are compared, so that a file is known again whatever link leads to it.
 */
export async function resolveWorkspacePath(path: string): Promise<string> {
  const requireExtension = (checked: string) => {
    if (!isWorkspaceFilePath(checked)) {
      throw new Error(t("Choose a .{1} workspace file.", WORKSPACE_EXTENSION));
    }
    return checked;
  };
  requireExtension(path);
  const real = await realpath(path).catch(ignoreMissing);
  if (real !== null) return requireExtension(real);
  const link = await lstat(path).catch(ignoreMissing);
  if (link?.isSymbolicLink()) {
    throw new Error(
      t("The selected link points to a missing file. Choose another workspace file."),
    );
  }
  return join(await realpath(dirname(path)), basename(path));
}

/** Turns the failure to find a file into null and passes every other failure on. */
export function ignoreMissing(error: NodeJS.ErrnoException): null {
  if (error.code === "ENOENT" || error.code === "ENOTDIR") return null;
  throw error;
}

/** The SHA-256 of a workspace file's text, by which a change from outside is noticed. */
function digestOf(text: string): string {
  return createHash("sha256").update(text).digest("hex");
}

/** Reads a workspace file; `digest` names the text that was read. */
export async function readWorkspaceFile(
  path: string,
): Promise<{ workspace: DesktopEditorContent; digest: string }> {
  const text = await readTextFile(path, MAX_WORKSPACE_FILE_BYTES);
  // Some editors put a byte-order mark before the text that they save.
  const file = parseJson(text.replace(/^\ufeff/, ""));
  if (check(workspaceFileSchema, file)) {
    const workspace = openContent({ ...file.workspace, contentVersion: file.version });
    if (check(desktopEditorContentSchema, workspace)) return { workspace, digest: digestOf(text) };
  }
  throw new Error(t("This file is not a supported SieveLab workspace."));
}

/** Tells whether the file still holds the text that the digest names. */
export async function isUnchanged(path: string, digest: string): Promise<boolean> {
  return digestOf(await readTextFile(path, MAX_WORKSPACE_FILE_BYTES)) === digest;
}

/**
 * Writes a workspace file and gives the digest of its text. A failure leaves the old one as it was: the
 * new file takes its place in one step, if it can have the same owner and group.
 */
export async function writeWorkspaceFile(
  path: string,
  workspace: DesktopEditorContent,
  temporaryFolder: TemporaryFolder,
): Promise<string> {
  const file = { format: WORKSPACE_FORMAT, version: CONTENT_VERSION, workspace };
  const text = JSON.stringify(file, null, 2);
  const size = Buffer.byteLength(text);
  if (size > MAX_WORKSPACE_FILE_BYTES) {
    throw new Error(t("This workspace is too large for a workspace file."));
  }
  const write = (signal: AbortSignal) => replaceWithRights(path, text, temporaryFolder, signal);
  await explainWriteErrors(() => withAnswer(path, write, size));
  return digestOf(text);
}

async function replaceWithRights(
  path: string,
  text: string,
  temporaryFolder: TemporaryFolder,
  signal: AbortSignal,
): Promise<void> {
  const present = await stat(path).catch(ignoreMissing);
  // Renaming over a file asks only for rights on its folder.
  if (present) await access(path, constants.W_OK);
  await temporaryFolder.use(dirname(path), async (folder) => {
    const written = join(folder, "workspace.svlb");
    await writeFile(written, text, { mode: 0o600, flush: true });
    const isReplaced = !present || (await takesRights(written, present));
    // A newer text may be there by now.
    signal.throwIfAborted();
    if (isReplaced) await renameForGood(written, path);
    else await rewrite(path, Buffer.from(text));
  });
}

/** Makes a new file like the one whose place it is to take; false when it cannot be. */
async function takesRights(path: string, { uid, gid, mode, nlink }: Stats): Promise<boolean> {
  if (nlink > 1) return false;
  try {
    await chown(path, uid, gid);
  } catch {
    // Nobody can give files to other people, or to a group that he is not in.
    return false;
  }
  await chmod(path, mode & 0o777);
  return true;
}

/**
 * Writes over a file that must stay the same one, for its owner or its other names. What exceeds the old
 * text comes first: where that finds no room, the old text is still whole.
 */
async function rewrite(path: string, contents: Buffer): Promise<void> {
  const file = await open(path, "r+");
  try {
    const old = await file.readFile();
    try {
      await writeAt(file, contents.subarray(old.length), old.length);
      await writeAt(file, contents.subarray(0, old.length), 0);
      await file.truncate(contents.length);
      await file.sync();
    } catch (error) {
      await writeAt(file, old, 0);
      await file.truncate(old.length);
      throw error;
    }
  } finally {
    await file.close();
  }
}

async function writeAt(file: FileHandle, bytes: Buffer, position: number): Promise<void> {
  for (let done = 0; done < bytes.length; ) {
    const { bytesWritten } = await file.write(bytes, done, undefined, position + done);
    done += bytesWritten;
  }
}
