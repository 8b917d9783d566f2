import { join } from "node:path";
import { provideArchives, unpackArchive } from "../build/archives.ts";
import { readSources } from "../build/source-files.ts";
import type { Comparison } from "../shared/bench-comparison.ts";
import {
  type BenchModule,
  compareWithNative,
  copyText,
  loadBenchModule,
} from "../shared/bench-native.ts";
import { LIBRARY_FLAGS, LIBRARY_UNITS, readLibrary, recipe } from "./recipe.ts";

interface Module extends BenchModule {
  pcre16_compile(...words: number[]): number;
  getExtraAddress(): number;
  SVLB_PCRE16_MatchAll(...words: number[]): number;
}

/** Compares the module with the library as it is, which natively recurses on the call stack. */
export async function bench(): Promise<Comparison[]> {
  await provideArchives(recipe.archives, (step) => console.log(`pcre: ${step}`));
  const build = {
    name: "PCRE",
    files: {
      ...readLibrary(unpackArchive(recipe.archives[0]!)),
      ...readSources(join(import.meta.dirname)),
    },
    units: [...LIBRARY_UNITS, "glue.c", "bench-native.c"],
    flags: LIBRARY_FLAGS,
  };
  const module = loadBenchModule<Module>("pcrelib.wasm");
  return compareWithNative(build, (pattern, text) => {
    const error = module.malloc(8);
    const code = module.pcre16_compile(copyText(module, pattern, 2), 0, error, error + 4, 0);
    const subject = copyText(module, text, 2);
    const limits = module.getExtraAddress();
    return () => module.SVLB_PCRE16_MatchAll(code, limits, subject, text.length, 1, 0);
  });
}
