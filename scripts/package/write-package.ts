import { execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { MESSAGE_SCRIPT } from "../../packages/desktop-host/src/system/message-script.ts";
import { makeStarter } from "./make-starter.ts";

/** Where the packed program begins in the file, in bytes; `start.sh` counts from 1. */
const PROGRAM_START = 8192;

/** Writes a program's folder into one file, behind the script that unpacks and starts it. */
export function writePackage(name: string, folder: string, file: string): void {
  const archive = `${folder}.tar.gz`;
  execFileSync("tar", ["-czf", archive, "-C", folder, "."]);
  const program = readFileSync(archive);
  rmSync(archive);
  const values: Record<string, string> = {
    NAME: name,
    ID: createHash("sha256").update(program).digest("hex").slice(0, 16),
    MESSAGE_SCRIPT: MESSAGE_SCRIPT.trim(),
  };
  const script = readFileSync(join(import.meta.dirname, "start.sh"), "utf8").replace(
    /@(NAME|ID|MESSAGE_SCRIPT)@/g,
    (_, key: string) => values[key] ?? "",
  );
  mkdirSync(dirname(file), { recursive: true });
  // Somebody may be starting the one before it.
  const start = Buffer.alloc(PROGRAM_START);
  makeStarter(script).copy(start);
  writeFileSync(`${file}.new`, Buffer.concat([start, program]), { mode: 0o755 });
  renameSync(`${file}.new`, file);
}
