/*
 * Compiles the matching machine from C to `java.wasm`. The numbers of operations, starts and
 * assertions go into a generated `operations.h`, so that the C code and the TypeScript code share
 * one definition.
 */
import { join } from "node:path";
import type { EngineRecipe } from "../../build/engine-recipe.ts";
import { readSources } from "../../build/source-files.ts";
import { ASSERTIONS, Operation, Start } from "./operations.ts";

/** `{ A: 0 }` as `PREFIX_A = 0`. */
const listConstants = (prefix: string, numbers: Readonly<Record<string, number>>) =>
  Object.entries(numbers).map(([name, number]) => `${prefix}_${name} = ${number}`);

/**
 * `lineStart` becomes `LINE_START`.
 */
const toConstantName = (name: string) => name.replace(/[A-Z]/g, "_$&").toUpperCase();

/**
 * An assertion's number is its index in `ASSERTIONS`, as in `IS_LINE_START = 5`, so reordering
 * that list renumbers them here.
 */
const constants = [
  ...listConstants("OP", Operation),
  ...listConstants("START", Start),
  ...ASSERTIONS.map((name, index) => `IS_${toConstantName(name)} = ${index}`),
];

/** The matching machine. */
export const recipe: EngineRecipe = {
  archives: [],
  async build({ compileModule }) {
    const module = await compileModule({
      files: {
        "operations.h": `enum { ${constants.join(", ")} };`,
        ...readSources(join(import.meta.dirname, "../../shared/source")),
        ...readSources(import.meta.dirname),
      },
      units: ["machine.c", "memory.c"],
      flags: ["-O2"],
      exports: ["malloc", "free"],
    });
    return { "java.wasm": module };
  },
};
