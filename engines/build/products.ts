import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join, relative, sep } from "node:path";
import { COMPILER } from "./compile-module.ts";
import type { EngineRecipe, ProductFiles } from "./engine-recipe.ts";
import { cacheFolder, distFolder, enginesFolder, packageVersion, writeWhole } from "./folders.ts";

/**
 * The hash of everything that makes an engine's product: its sources (whose recipe names each archive with
 * its checksum), the sources that engines share, the way of compiling, and the packages' versions.
 */
export function productKey(name: string, recipe: EngineRecipe): string {
  const key = createHash("sha256");
  for (const used of [COMPILER, ...(recipe.packages ?? [])]) {
    key.update(`${used} ${packageVersion(used)}\n`);
  }
  const made = [
    ...listFiles(join(enginesFolder, name, "source")),
    ...listFiles(join(enginesFolder, "shared/source")),
    join(enginesFolder, "build/compile-module.ts"),
  ];
  for (const file of made) {
    const path = relative(enginesFolder, file).split(sep).join("/");
    key.update(`${path}\n`).update(readFileSync(file));
  }
  return key.digest("hex").slice(0, 32);
}

/** Whether `engines/dist/` has the product already. */
export function isInstalled(name: string, key: string): boolean {
  const marker = markerPath(name);
  if (!existsSync(marker)) return false;
  const installed: { key: string; files: string[] } = JSON.parse(readFileSync(marker, "utf8"));
  return installed.key === key && installed.files.every((it) => existsSync(join(distFolder, it)));
}

/** Keeps a new product under its key. */
export function keepProduct(name: string, key: string, files: ProductFiles): void {
  const kept = productFolder(name, key);
  for (const [file, content] of Object.entries(files)) writeWhole(join(kept, file), content);
  // Written last: a product without it was not finished.
  writeWhole(join(kept, FILE_LIST), JSON.stringify(Object.keys(files)));
}

/** Copies a kept product to `engines/dist/`; false when none is kept. */
export function installProduct(name: string, key: string): boolean {
  const kept = productFolder(name, key);
  if (!existsSync(join(kept, FILE_LIST))) return false;
  const files: string[] = JSON.parse(readFileSync(join(kept, FILE_LIST), "utf8"));
  for (const file of files) writeWhole(join(distFolder, file), readFileSync(join(kept, file)));
  writeWhole(markerPath(name), JSON.stringify({ key, files }));
  return true;
}

const FILE_LIST = "files.json";
const productFolder = (name: string, key: string) => join(cacheFolder, "products", name, key);
const markerPath = (name: string) => join(cacheFolder, "installed", `${name}.json`);

function listFiles(folder: string): string[] {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name))
    .sort();
}
