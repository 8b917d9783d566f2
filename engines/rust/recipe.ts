import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { EngineRecipe } from "../build/engine-recipe.ts";
import { readSources } from "../build/source-files.ts";

const PACKAGE = "rregex";

/** The `regex` crate, as the package has it, and what takes the place of the package's script. */
export const recipe: EngineRecipe = {
  archives: [],
  packages: [PACKAGE],
  async build({ packageFolder, compileModule }) {
    const folder = packageFolder(PACKAGE);
    return {
      "rust.wasm": readFileSync(join(folder, "lib/rregex.wasm")),
      "rust-collector.wasm": await compileModule({
        files: readSources(import.meta.dirname),
        units: ["collector.c"],
        flags: ["-O2", "-mreference-types"],
      }),
      "licences/rust.txt": readFileSync(join(folder, "LICENSE"), "utf8"),
    };
  },
};
