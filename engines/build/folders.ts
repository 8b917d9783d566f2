import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

/** The folder `engines/` of the repository. */
export const enginesFolder = fileURLToPath(new URL("..", import.meta.url));

/** Where the pages find finished products; git ignores it. */
export const distFolder = join(enginesFolder, "dist");

/** What the build keeps between runs: archives, sources, objects, products. */
export const cacheFolder = join(enginesFolder, "../.cache/engines");

/** The folder of an installed npm package. */
export function packageFolder(name: string): string {
  const places = [enginesFolder, join(enginesFolder, "..")];
  const folder = places.map((place) => join(place, "node_modules", name)).find(existsSync);
  if (!folder) throw new Error(`The npm package ${name} is not installed`);
  return folder;
}

export function packageVersion(name: string): string {
  return JSON.parse(readFileSync(join(packageFolder(name), "package.json"), "utf8")).version;
}

/** Writes a file in one step, since two builds may run side by side. */
export function writeWhole(path: string, content: string | Uint8Array): void {
  mkdirSync(dirname(path), { recursive: true });
  const draft = `${path}.${process.pid}.part`;
  writeFileSync(draft, content);
  renameSync(draft, path);
}
