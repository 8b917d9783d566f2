import { existsSync, readdirSync, readFileSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import type { ThirdPartyNotices } from "../../apps/web/dialogs/licences/third-party-notices.ts";
import { readPackageVersions } from "../../engines/build/folders.ts";

const root = join(import.meta.dirname, "../..");

/** Where the sources of engines can be had whose licences ask for it. */
const engineSources = { pyodide: "https://github.com/pyodide/pyodide" };

interface PackageInfo {
  folder: string;
  name: string;
  version: string;
  private?: boolean;
  license?: string;
  dependencies?: Record<string, string>;
}

function readPackage(folder: string): PackageInfo {
  return { ...JSON.parse(readFileSync(join(folder, "package.json"), "utf8")), folder };
}

/** Finds an installed package as Node does: in the nearest `node_modules` upwards. */
function findPackage(name: string, from: string): PackageInfo {
  const folder = join(from, "node_modules", name);
  if (existsSync(join(folder, "package.json"))) return readPackage(folder);
  if (from === dirname(from)) throw new Error(`The npm package ${name} is not installed.`);
  return findPackage(name, dirname(from));
}

/** Everything that a workspace needs when it runs, by name and version. */
function collectPackages(
  needing: PackageInfo,
  found = new Map<string, PackageInfo>(),
): Map<string, PackageInfo> {
  for (const name of Object.keys(needing.dependencies ?? {})) {
    // Types are gone when the program is built.
    if (name.startsWith("@types/")) continue;
    const needed = findPackage(name, needing.folder);
    const key = `${needed.name}@${needed.version}`;
    if (found.has(key)) continue;
    found.set(key, needed);
    collectPackages(needed, found);
  }
  return found;
}

/** The licence of a package: a file of its own or, with some small ones, the end of the read-me. */
function readLicence({ folder, name, license }: PackageInfo): string {
  const files = readdirSync(folder);
  const read = (file: string) => readFileSync(join(folder, file), "utf8").trim();
  const licences = files.filter((file) => /^(licen[cs]e|copying|notice)/i.test(file));
  if (licences.length > 0) return licences.map(read).join("\n\n");
  const readMe = files
    .filter((file) => /^readme/i.test(file))
    .map(read)
    .join("\n");
  const start = readMe.search(/^#+ *licen[cs]e/im);
  return start < 0 ? `${name} is under the licence ${license}.` : readMe.slice(start);
}

/** Gathers the licences of what the application ships: packages, fonts, engines and Unicode's data. */
export function gatherNotices(): ThirdPartyNotices {
  const packages = ["apps/web", "apps/desktop"]
    .flatMap((workspace) => [...collectPackages(readPackage(join(root, workspace)))])
    .filter(([, info]) => !info.private)
    .map(([key, info]) => [key, readLicence(info)]);

  const engineLicences = join(root, "engines/built/licences");
  const engines = readdirSync(engineLicences).map((file) => [
    `${basename(file, ".txt")} (regex engine)`,
    readFileSync(join(engineLicences, file), "utf8").trim(),
  ]);
  const unicode = readFileSync(join(import.meta.dirname, "unicode.txt"), "utf8").trim();
  const brands = readFileSync(join(root, "apps/web/ui/icons/brands/LICENSE.md"), "utf8").trim();

  // They come from elsewhere than the rest of their package.
  const { folder } = findPackage("pdfjs-dist", join(root, "apps/web"));
  const characterMaps = readFileSync(join(folder, "cmaps/LICENSE"), "utf8")
    .replaceAll(/^%%Copyright:[ -]*/gm, "")
    .trim();

  const versions = readPackageVersions();
  const sources = Object.entries(engineSources).map(([name, address]) => [
    `${name}@${versions[name]}`,
    address,
  ]);
  return {
    notices: Object.fromEntries([
      ...packages,
      ...engines,
      ["Character maps (PDF reader)", characterMaps],
      ["Simple Icons", brands],
      ["Unicode data", unicode],
    ]),
    sources: Object.fromEntries(sources),
  };
}
