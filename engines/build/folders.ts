import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

/** The folder `engines/` of the repository. */
export const enginesFolder = fileURLToPath(new URL("..", import.meta.url));

/** The finished products, which belong to the repository. */
export const builtFolder = join(enginesFolder, "built");

/** What the build keeps between runs: archives, sources, objects. */
export const cacheFolder = join(enginesFolder, "../.cache/engines");

/** The folder of an npm package that only the build needs. */
export const packageFolder = (name: string) => join(enginesFolder, "../node_modules", name);

/**
 * The versions of the npm packages that only the build needs: read where they are asked for, since most
 * machines don't have them.
 */
export function readPackageVersions(): Record<string, string> {
  const path = join(enginesFolder, "../package.json");
  return JSON.parse(readFileSync(path, "utf8")).peerDependencies;
}

/** Writes a file in one step, since two builds may run side by side. */
export function writeWhole(path: string, content: string | Uint8Array): void {
  mkdirSync(dirname(path), { recursive: true });
  const draft = `${path}.${process.pid}.part`;
  writeFileSync(draft, content);
  renameSync(draft, path);
}
