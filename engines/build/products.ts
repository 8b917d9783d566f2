import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { join, relative, sep } from "node:path";
import type { ProductFiles } from "./engine-recipe.ts";
import { builtFolder, enginesFolder, readPackageVersions, writeWhole } from "./folders.ts";

/** Stands beside the products as `<engine>.json`. */
interface Product {
  /** What `productKey` said when it was made. */
  key: string;
  /** The SHA-256 of each file, by its name in `engines/built/`. */
  files: Record<string, string>;
}

/** The engines that have a recipe, by the names of their folders. */
export function listEngines(): string[] {
  return readdirSync(enginesFolder)
    .filter((name) => existsSync(join(enginesFolder, name, "source/recipe.ts")))
    .sort();
}

const hash = (content: string | Uint8Array) => createHash("sha256").update(content).digest("hex");
const productPath = (name: string) => join(builtFolder, `${name}.json`);

/**
 * The hash of everything that makes an engine's product: its sources (whose recipe names each archive with
 * its checksum), the sources that engines share, the way of compiling, and the packages' versions.
 */
export function productKey(name: string): string {
  const made = [
    ...listFiles(join(enginesFolder, name, "source")),
    ...listFiles(join(enginesFolder, "shared/source")),
    join(enginesFolder, "build/compile-module.ts"),
  ];
  const sources = made.map((file) => [
    relative(enginesFolder, file).split(sep).join("/"),
    hash(readFileSync(file)),
  ]);
  return hash(JSON.stringify([readPackageVersions(), sources]));
}

/** Whether `engines/built/` has what the engine's present sources give. */
export function isBuilt(name: string): boolean {
  const product = readProduct(name);
  return (
    product?.key === productKey(name) &&
    Object.entries(product.files).every(([file, expected]) => {
      const path = join(builtFolder, file);
      return existsSync(path) && hash(readFileSync(path)) === expected;
    })
  );
}

/** Replaces what the engine's earlier sources gave. */
export function writeProduct(name: string, key: string, files: ProductFiles): void {
  for (const file of Object.keys(readProduct(name)?.files ?? {})) {
    rmSync(join(builtFolder, file), { force: true });
  }
  for (const [file, content] of Object.entries(files)) writeWhole(join(builtFolder, file), content);
  const hashes = Object.entries(files).map(([file, content]) => [file, hash(content)]);
  const product: Product = { key, files: Object.fromEntries(hashes) };
  writeWhole(productPath(name), `${JSON.stringify(product, null, 2)}\n`);
}

function readProduct(name: string): Product | null {
  const path = productPath(name);
  return existsSync(path) ? JSON.parse(readFileSync(path, "utf8")) : null;
}

function listFiles(folder: string): string[] {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name))
    .sort();
}
