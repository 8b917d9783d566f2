import { execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import type { SourceArchive } from "./engine-recipe.ts";
import { cacheFolder } from "./folders.ts";
import { downloadArchive, findDebianAddress } from "./package-client.ts";

/** The setting that names a folder with the archives, for machines that cannot fetch them. */
const ARCHIVES_SETTING = "SIEVELAB_ENGINE_ARCHIVES";

function archivesFolder(): string {
  return process.env[ARCHIVES_SETTING] ?? join(cacheFolder, "archives");
}

/** Fetches the archives that the folder lacks and checks every one against its SHA-256. */
export async function provideArchives(
  archives: SourceArchive[],
  report: (step: string) => void,
  folder = archivesFolder(),
): Promise<void> {
  const missing = archives.filter((archive) => !existsSync(join(folder, archive.file)));
  if (missing.length > 0) {
    const address = findDebianAddress();
    if (address === null) throw new Error(describeMissing(missing, folder));
    mkdirSync(folder, { recursive: true });
    for (const archive of missing) {
      report(`fetching ${archive.file}`);
      try {
        await downloadArchive(archive, address, folder);
      } catch (error) {
        throw new Error(`${describeMissing([archive], folder)}\n${String(error)}`);
      }
    }
  }
  for (const archive of archives) checkArchive(archive, folder);
}

function describeMissing(missing: SourceArchive[], folder: string): string {
  return [
    "These archives cannot be fetched here:",
    ...missing.map(
      (it) => `  ${it.file} (Debian "${it.release}", ${it.kind} package ${it.package})`,
    ),
    `Put them into ${folder}, or into a folder that the setting ${ARCHIVES_SETTING} names.`,
  ].join("\n");
}

function checkArchive(archive: SourceArchive, folder: string): void {
  const path = join(folder, archive.file);
  const actual = createHash("sha256").update(readFileSync(path)).digest("hex");
  if (actual !== archive.sha256) {
    throw new Error(
      `The archive ${archive.file} is not the expected one, so it is not used.\n` +
        `  expected SHA-256 ${archive.sha256}\n  found    SHA-256 ${actual}\n` +
        `Delete ${path} to fetch it again.`,
    );
  }
}

/** The folder with the contents of a checked archive, unpacked at the first call. */
export function unpackArchive(archive: SourceArchive, folder = archivesFolder()): string {
  const target = join(cacheFolder, "sources", `${archive.file}-${archive.sha256.slice(0, 16)}`);
  if (existsSync(target)) return target;
  const parent = join(cacheFolder, "sources");
  mkdirSync(parent, { recursive: true });
  const draft = mkdtempSync(join(parent, "draft-"));
  try {
    const path = join(folder, archive.file);
    if (archive.kind === "source") {
      execFileSync("tar", ["--extract", "--file", path, "--strip-components=1"], { cwd: draft });
    } else {
      const data = readPackageData(readFileSync(path));
      writeFileSync(join(draft, data.name), data.content);
      execFileSync("tar", ["--extract", "--file", data.name], { cwd: draft });
      rmSync(join(draft, data.name));
    }
    renameSync(draft, target);
  } catch (error) {
    rmSync(draft, { recursive: true, force: true });
    // Another build may have been faster.
    if (!existsSync(target)) throw error;
  }
  return target;
}

/**
 * Finds the archive of the installed files in a `.deb`, which is an "ar" archive: after 8 bytes, each
 * member is a header of 60 bytes with its name and its size in decimal, then its content, padded to
 * an even length.
 */
function readPackageData(file: Buffer): { name: string; content: Buffer } {
  let at = 8;
  while (at < file.length) {
    const name = file
      .toString("latin1", at, at + 16)
      .trim()
      .replace(/\/$/, "");
    const size = Number(file.toString("latin1", at + 48, at + 58));
    at += 60;
    if (name.startsWith("data.tar")) return { name, content: file.subarray(at, at + size) };
    at += size + (size % 2);
  }
  throw new Error("The package holds no files");
}
