/*
 * Gathers RE2's sources, adds the engine's own and the shared ones, and compiles them to re2.wasm.
 * The unit list, the flags and readLibrary are exported, so a change to them reaches whoever else
 * builds the library. Only build adds what the WebAssembly module needs on top: three more units
 * and the flag for exceptions.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { EngineRecipe, SourceArchive } from "../../build/engine-recipe.ts";
import { readSources, type SourceFiles } from "../../build/source-files.ts";

/** Debian 12 has a release of 2022, which does not know `(?<name>…)`. */
const library: SourceArchive = {
  file: "re2_20240702.orig.tar.gz",
  sha256: "eb2df807c781601c14a260a507a5bb4509be1ee626024cb45acbd57cb9d4032b",
  package: "re2",
  kind: "source",
  release: "trixie",
};

/** The library's sources, without its sets of patterns. */
export const LIBRARY_UNITS = [
  "re2/bitmap256 re2/bitstate re2/compile re2/dfa re2/mimics_pcre re2/nfa re2/onepass re2/parse",
  "re2/perl_groups re2/prog re2/re2 re2/regexp re2/simplify re2/tostring re2/unicode_casefold",
  "re2/unicode_groups util/rune util/strutil",
].flatMap((line) => line.split(" ").map((name) => `${name}.cc`));

/**
 * `-I.` lets includes such as `re2/…`, `util/…` and `absl/…` be found from the root of the
 * collected files. NDEBUG takes the standard asserts out.
 */
export const LIBRARY_FLAGS = ["-O2", "-I.", "-DNDEBUG"];

/** The library's sources, with the headers of Abseil that they ask for. */
export function readLibrary(folder: string): SourceFiles {
  const sources = {
    ...readSources(join(folder, "re2"), { prefix: "re2/", only: /^\w+(-inl)?\.(cc|h)$/ }),
    ...readSources(join(folder, "util"), { prefix: "util/", only: /^(rune|strutil|utf)\.(cc|h)$/ }),
  };
  // The headers to supply are read from the sources themselves, so the list follows the library
  // when its includes change.
  const headers = Object.values(sources).flatMap((text) =>
    [...text.matchAll(/^#include "(absl\/.+)"/gm)].map(([, path]) => path!),
  );
  // All Abseil paths lead to the same abseil.h, which has to come from the other sources that
  // build adds.
  return {
    ...sources,
    ...Object.fromEntries(headers.map((path) => [path, '#include "abseil.h"\n'])),
  };
}

/** RE2 with our match-all. */
export const recipe: EngineRecipe = {
  archives: [library],
  async build({ unpacked, compileModule }) {
    const folder = unpacked(library);
    // malloc and free are exported because the caller places patterns and texts in the module's
    // memory and releases them there.
    const module = await compileModule({
      files: {
        ...readLibrary(folder),
        ...readSources(join(import.meta.dirname, "../../shared/source")),
        ...readSources(import.meta.dirname),
      },
      units: [...LIBRARY_UNITS, "memory.c", "exceptions.cpp", "engine.cpp"],
      flags: [...LIBRARY_FLAGS, "-fwasm-exceptions"],
      exports: ["malloc", "free"],
    });
    const licence = readFileSync(join(folder, "LICENSE"), "utf8");
    return { "re2.wasm": module, "licences/re2.txt": licence };
  },
};
