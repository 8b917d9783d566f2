/*
 * Command-line program that builds the named engines, or all known ones when no name is given.
 * Each engine whose product is up to date is skipped; for the others the recipe is loaded from the
 * engine's folder, its archives are provided, and its build result is written under a key. All
 * builds share one compiler pool, which is closed at the end, also after a failure.
 */
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { provideArchives, unpackArchive } from "./build/archives.ts";
import { compileModule } from "./build/compile-module.ts";
import { type CompilerPool, createCompilerPool } from "./build/compiler-pool.ts";
import type { EngineRecipe } from "./build/engine-recipe.ts";
import { enginesFolder, packageFolder } from "./build/folders.ts";
import { isBuilt, listEngines, productKey, writeProduct } from "./build/products.ts";

/** Builds the engines whose product in `engines/built/` is not what their sources give. */
async function buildEngines(names: string[]): Promise<void> {
  const compiler = createCompilerPool();
  try {
    // Side by side: where one waits for its archives or its linker, another one compiles.
    await Promise.all(names.map((name) => buildEngine(name, compiler)));
  } finally {
    await compiler.close();
  }
}

async function buildEngine(name: string, compiler: CompilerPool): Promise<void> {
  if (isBuilt(name)) return;
  // Taken before the build, so that the product is filed under the state of the sources from which
  // the build set out.
  const key = productKey(name);
  const path = join(enginesFolder, name, "source/recipe.ts");
  // An absolute path must become a file URL here, since import() would take a Windows drive letter
  // for a URL scheme.
  const { recipe }: { recipe: EngineRecipe } = await import(pathToFileURL(path).href);

  const report = (step: string) => console.log(`${name}: ${step}`);
  await provideArchives(recipe.archives, report);
  report("building");
  const started = performance.now();
  const files = await recipe.build({
    unpacked: unpackArchive,
    packageFolder,
    compileModule: (parts) => compileModule(compiler, parts),
  });
  writeProduct(name, key, files);
  report(`done in ${((performance.now() - started) / 1000).toFixed(1)} s`);
}

// npm run engines [name …]
const known = listEngines();
const wanted = process.argv.slice(2);
const unknown = wanted.filter((name) => !known.includes(name));
try {
  // One unknown name stops the run before anything is built, even if the other names are right.
  if (unknown.length > 0) {
    throw new Error(`No engine is called ${unknown.join(", ")}. There are: ${known.join(", ")}`);
  }
  await buildEngines(wanted.length > 0 ? wanted : known);
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  // Sets the code without ending the process, so pending output can still be written.
  process.exitCode = 1;
}
