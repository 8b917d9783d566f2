import { provideArchives, unpackArchive } from "../build/archives.ts";
import { readSources } from "../build/source-files.ts";
import { type Comparison, PATTERNS } from "../shared/bench-comparison.ts";
import {
  type BenchModule,
  compareWithNative,
  copyText,
  loadBenchModule,
} from "../shared/bench-native.ts";
import { LIBRARY_FLAGS, LIBRARY_UNITS, readLibrary, recipe } from "./recipe.ts";

interface Module extends BenchModule {
  pcre2_compile_16(...words: number[]): number;
  pcre2_match_data_create_from_pattern_16(code: number, context: number): number;
  SVLB_PCRE2_MatchAll(...words: number[]): number;
}

/** Compares the module with the same sources compiled by gcc. */
export async function bench(): Promise<Comparison[]> {
  await provideArchives(recipe.archives, (step) => console.log(`pcre2: ${step}`));
  const build = {
    name: "PCRE2",
    files: {
      ...readLibrary(unpackArchive(recipe.archives[0]!)),
      ...readSources(import.meta.dirname),
    },
    units: [...LIBRARY_UNITS, "glue.c", "bench-native.c"],
    flags: LIBRARY_FLAGS,
  };
  const module = loadBenchModule<Module>("pcre2lib.wasm");
  return compareWithNative(
    build,
    (pattern, text) => {
      const error = module.malloc(8);
      const copy = copyText(module, pattern, 2);
      const code = module.pcre2_compile_16(copy, pattern.length, 0, error, error + 4, 0);
      const data = module.pcre2_match_data_create_from_pattern_16(code, 0);
      const subject = copyText(module, text, 2);
      return () => module.SVLB_PCRE2_MatchAll(code, subject, text.length, data, 0, 1, 0);
    },
    {
      ...PATTERNS,
      "words in Unicode mode": "(*UTF)(*UCP)\\w+",
      "a way to go back at each word": "([a-z]+ )+[a-z]+;",
    },
  );
}
