import { existsSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { provideArchives, unpackArchive } from "./build/archives.ts";
import { compileModule } from "./build/compile-module.ts";
import { type CompilerPool, createCompilerPool } from "./build/compiler-pool.ts";
import type { EngineRecipe } from "./build/engine-recipe.ts";
import { enginesFolder, packageFolder } from "./build/folders.ts";
import { installProduct, isInstalled, keepProduct, productKey } from "./build/products.ts";

/** The engines that have a recipe, by the names of their folders. */
function listEngines(): string[] {
  return readdirSync(enginesFolder)
    .filter((name) => existsSync(join(enginesFolder, name, "source/recipe.ts")))
    .sort();
}

/** Builds the engines whose product in `engines/dist/` is missing or out of date. */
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
  const path = join(enginesFolder, name, "source/recipe.ts");
  const { recipe }: { recipe: EngineRecipe } = await import(pathToFileURL(path).href);
  const key = productKey(name, recipe);
  if (isInstalled(name, key) || installProduct(name, key)) return;

  const report = (step: string) => console.log(`${name}: ${step}`);
  await provideArchives(recipe.archives, report);
  report("building");
  const started = performance.now();
  const files = await recipe.build({
    unpacked: unpackArchive,
    packageFolder,
    compileModule: (parts) => compileModule(compiler, parts),
  });
  keepProduct(name, key, files);
  installProduct(name, key);
  report(`done in ${((performance.now() - started) / 1000).toFixed(1)} s`);
}

// npx tsx engines/build.ts [name …]
const known = listEngines();
const wanted = process.argv.slice(2);
const unknown = wanted.filter((name) => !known.includes(name));
try {
  if (unknown.length > 0) {
    throw new Error(`No engine is called ${unknown.join(", ")}. There are: ${known.join(", ")}`);
  }
  await buildEngines(wanted.length > 0 ? wanted : known);
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exitCode = 1;
}
