import { provideArchives, unpackArchive } from "../build/archives.ts";
import { readSources } from "../build/source-files.ts";
import type { Comparison } from "../shared/bench-comparison.ts";
import {
  type BenchModule,
  compareWithNative,
  copyText,
  loadBenchModule,
} from "../shared/bench-native.ts";
import { LIBRARY_FLAGS, readLibrary, readUnicodeSupport, recipe } from "./recipe.ts";

interface Module extends BenchModule {
  ERegex_CreateRegex(pattern: number, length: number, flags: number): number;
  ERegex_CreateSubject(text: number, length: number): number;
  ERegex_MatchAll(regex: number, subject: number, all: number): number;
}

/** Compares the module with the library as it is, compiled by gcc with the same tables of characters. */
export async function bench(): Promise<Comparison[]> {
  await provideArchives(recipe.archives, (step) => console.log(`posix: ${step}`));
  const build = {
    name: "POSIX",
    files: {
      ...readLibrary(unpackArchive(recipe.archives[0]!)),
      ...readUnicodeSupport(),
      ...readSources(import.meta.dirname, { only: /^[^/]+\.(cpp|h)$/ }),
    },
    units: ["bench-native.cpp"],
    flags: ["-std=c++17", ...LIBRARY_FLAGS],
  };
  const module = loadBenchModule<Module>("eregex.wasm");
  return compareWithNative(build, (pattern, text) => {
    const regex = module.ERegex_CreateRegex(copyText(module, pattern), pattern.length, 0);
    const subject = module.ERegex_CreateSubject(copyText(module, text), text.length);
    return () => module.ERegex_MatchAll(regex, subject, 1);
  });
}
