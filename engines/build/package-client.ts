import { execFile, execFileSync } from "node:child_process";
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { promisify } from "node:util";
import type { SourceArchive } from "./engine-recipe.ts";

const run = promisify(execFile);
const KEYRING = "/usr/share/keyrings/debian-archive-keyring.gpg";

/**
 * The address of the Debian archive that this machine's own package list names, or null where there
 * is no Debian package client.
 */
export function findDebianAddress(): string | null {
  let lines: string;
  try {
    const format = "$(COMPONENT) $(REPO_URI) $(ORIGIN)";
    lines = execFileSync("apt-get", ["indextargets", "--format", format, "Created-By: Packages"], {
      encoding: "utf8",
      stdio: ["ignore", "pipe", "ignore"],
    });
  } catch {
    return null;
  }
  const archives = lines
    .split("\n")
    .map((line) => line.split(" "))
    .filter(([component, address]) => component === "main" && !address?.includes("security"));
  // The origin is known only after a first update of the machine's lists.
  const debian =
    archives.find(([, , origin]) => origin === "Debian") ??
    archives.find(([, address]) => address?.includes("debian"));
  return debian?.[1] ?? null;
}

/**
 * Downloads an archive into a folder through the machine's package client, with a source list and
 * state of its own, so that neither the machine's lists nor its packages change.
 */
export async function downloadArchive(
  archive: SourceArchive,
  address: string,
  folder: string,
): Promise<void> {
  const type = archive.kind === "source" ? "deb-src" : "deb";
  const list = [
    `Types: ${type}`,
    `URIs: ${address}`,
    `Suites: ${archive.release}`,
    "Components: main",
    ...(existsSync(KEYRING) ? [`Signed-By: ${KEYRING}`] : []),
  ];
  // Beside the archive's place, so that it can be moved there in one step.
  const client = mkdtempSync(join(folder, "fetching-"));
  const sources = join(client, "sources");
  const lists = join(client, "lists");
  const target = join(client, "target");
  const settings = {
    "Dir::Etc::sourcelist": "/dev/null",
    "Dir::Etc::sourceparts": sources,
    "Dir::State::Lists": lists,
    "Dir::Cache::pkgcache": "",
    "Dir::Cache::srcpkgcache": "",
    // A binary package of one fixed architecture gives the same headers, and checksum, everywhere.
    "APT::Architecture": "amd64",
    "APT::Architectures": "amd64",
    // As root the client would switch to a user that cannot write into our folder.
    "APT::Sandbox::User": "root",
  };
  const options = Object.entries(settings).flatMap(([name, value]) => ["-o", `${name}=${value}`]);
  const fetch =
    archive.kind === "source" ? ["source", "--download-only", "--tar-only"] : ["download"];
  try {
    mkdirSync(sources);
    mkdirSync(join(lists, "partial"), { recursive: true });
    mkdirSync(target);
    writeFileSync(join(sources, "debian.sources"), `${list.join("\n")}\n`);
    await run("apt-get", [...options, "update"]);
    await run("apt-get", [...options, ...fetch, archive.package], { cwd: target });
    const found = readdirSync(target);
    if (!found.includes(archive.file)) {
      throw new Error(`${archive.release} now has ${found.join(", ") || "no such package"}`);
    }
    renameSync(join(target, archive.file), join(folder, archive.file));
  } finally {
    rmSync(client, { recursive: true });
  }
}
