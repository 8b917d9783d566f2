import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { EngineRecipe } from "../build/engine-recipe.ts";

const PACKAGE = "rregex";

/** The `regex` crate, as the package has it; the pages' adapter takes the place of its script. */
export const recipe: EngineRecipe = {
  archives: [],
  packages: [PACKAGE],
  async build({ packageFolder }) {
    const folder = packageFolder(PACKAGE);
    return {
      "rust.wasm": readFileSync(join(folder, "lib/rregex.wasm")),
      "licences/rust.txt": readFileSync(join(folder, "LICENSE"), "utf8"),
    };
  },
};
