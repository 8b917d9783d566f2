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
  RE2_CreateRegex(pattern: number, length: number): number;
  RE2_CreateSubject(text: number, length: number): number;
  RE2_MatchAll(regex: number, subject: number, all: number): number;
}

/** Compares the module with the same sources compiled by gcc. */
export async function bench(): Promise<Comparison[]> {
  await provideArchives(recipe.archives, (step) => console.log(`re2: ${step}`));
  const build = {
    name: "RE2",
    files: {
      ...readLibrary(unpackArchive(recipe.archives[0]!)),
      ...readSources(import.meta.dirname),
    },
    units: [...LIBRARY_UNITS, "bench-native.cpp"],
    flags: ["-std=c++17", ...LIBRARY_FLAGS],
  };
  const module = loadBenchModule<Module>("re2.wasm");
  return compareWithNative(build, (pattern, text) => {
    const regex = module.RE2_CreateRegex(copyText(module, pattern), pattern.length);
    const subject = module.RE2_CreateSubject(copyText(module, text), text.length);
    return () => module.RE2_MatchAll(regex, subject, 1);
  });
}
