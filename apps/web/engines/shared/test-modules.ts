import { readFileSync } from "node:fs";
import type { CompiledModule } from "./engine-memory.ts";

const PRODUCTS = new URL("../../../../engines/dist/", import.meta.url);

/** For tests in Node: a module that `npx tsx engines/build.ts` made. */
export function compileTestModule(file: string): WebAssembly.Module {
  return new WebAssembly.Module(readFileSync(new URL(file, PRODUCTS)));
}

/** Takes all the memory that a module can get, but for less than a megabyte. */
export function fillMemory(module: CompiledModule): void {
  for (let size = 2 ** 30; size >= 2 ** 18; size /= 2) {
    while (module.malloc(size) !== 0);
  }
}
