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
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import type { SourceArchive } from "./engine-recipe.ts";

const execute = promisify(execFile);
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

/** The machine's package client for one release of Debian. */
interface PackageClient {
  run(args: string[], folder?: string): Promise<void>;
  close(): void;
}

/**
 * Opens the machine's package client with a source list and state of its own so that
 * neither the machine's lists nor its packages change. Fails where the lists cannot be fetched.
 */
export async function openPackageClient(
  address: string,
  release: string,
  kind: SourceArchive["kind"],
): Promise<PackageClient> {
  const list = [
    `Types: ${kind === "source" ? "deb-src" : "deb"}`,
    `URIs: ${address}`,
    `Suites: ${release}`,
    "Components: main",
    ...(existsSync(KEYRING) ? [`Signed-By: ${KEYRING}`] : []),
  ];
  const state = mkdtempSync(join(tmpdir(), "packages-"));
  const sources = join(state, "sources");
  const lists = join(state, "lists");
  const settings = {
    "Dir::Etc::sourcelist": "/dev/null",
    "Dir::Etc::sourceparts": sources,
    "Dir::State::Lists": lists,
    "Dir::State::status": "/dev/null",
    "Dir::Cache::pkgcache": "",
    "Dir::Cache::srcpkgcache": "",
    // A binary package of one fixed architecture gives the same headers, and checksum, everywhere.
    "APT::Architecture": "amd64",
    "APT::Architectures": "amd64",
    "APT::Update::Error-Mode": "any",
    // As root the client would switch to a user that cannot write into our folder.
    "APT::Sandbox::User": "root",
  };
  const options = Object.entries(settings).flatMap(([name, value]) => ["-o", `${name}=${value}`]);
  const client: PackageClient = {
    async run(args, cwd) {
      await execute("apt-get", [...options, ...args], { cwd });
    },
    close: () => rmSync(state, { recursive: true }),
  };
  try {
    mkdirSync(sources);
    mkdirSync(join(lists, "partial"), { recursive: true });
    writeFileSync(join(sources, "debian.sources"), `${list.join("\n")}\n`);
    await client.run(["update"]);
    return client;
  } catch (error) {
    client.close();
    throw error;
  }
}

/** Downloads an archive into a folder. */
export async function downloadArchive(
  { file, package: name, kind, release }: SourceArchive,
  address: string,
  folder: string,
): Promise<void> {
  const client = await openPackageClient(address, release, kind);
  // Beside the archive's place, so that it can be moved there in one step.
  const target = mkdtempSync(join(folder, "fetching-"));
  try {
    const fetch = kind === "source" ? ["source", "--download-only", "--tar-only"] : ["download"];
    await client.run([...fetch, name], target);
    const found = readdirSync(target);
    if (!found.includes(file)) {
      throw new Error(`${release} now has ${found.join(", ") || "no such package"}`);
    }
    renameSync(join(target, file), join(folder, file));
  } finally {
    rmSync(target, { recursive: true });
    client.close();
  }
}
