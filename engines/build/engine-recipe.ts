import type { ModuleParts } from "./compile-module.ts";

/** An archive of sources or headers, as Debian's package client delivers it. */
export interface SourceArchive {
  /** The file name of the archive. */
  file: string;
  sha256: string;
  /** The package that has it: a source package's original archive, or the `.deb` of a binary one. */
  package: string;
  kind: "source" | "binary";
  /** The code name of the Debian release that has the package. */
  release: string;
}

/** Files by their names in `engines/built/`. */
export type ProductFiles = Record<string, string | Uint8Array>;

/** What the build lends to a recipe. */
export interface Workshop {
  /** The folder with the contents of one of the recipe's archives. */
  unpacked(archive: SourceArchive): string;
  /** The folder of an npm package that only the build needs. */
  packageFolder(name: string): string;
  /** Compiles and links C or C++ sources to one WebAssembly module. */
  compileModule(parts: ModuleParts): Promise<Uint8Array>;
}

/** How one engine is made: the export `recipe` of `engines/<name>/source/recipe.ts`. */
export interface EngineRecipe {
  /** Fetched, checked and unpacked before `build` is called. */
  archives: SourceArchive[];
  /** Called only when the product was made of other sources, or of other versions of the packages. */
  build(workshop: Workshop): Promise<ProductFiles>;
}
