import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { EngineRecipe } from "../../build/engine-recipe.ts";
import { handOverMatches } from "./hand-over-matches.ts";

const PACKAGE = "rregex";

/** The `regex` crate, as the package has it, but for the way in which it hands over matches. */
export const recipe: EngineRecipe = {
  archives: [],
  async build({ packageFolder }) {
    const folder = packageFolder(PACKAGE);
    return {
      "rust.wasm": handOverMatches(readFileSync(join(folder, "lib/rregex.wasm"))),
      "licences/rust.txt": readFileSync(join(folder, "LICENSE"), "utf8"),
    };
  },
};
