/*
 * Builds re2.wasm from the RE2 source archive together with the sources of the shared folder and
 * of this one. readLibrary collects the library's files, LIBRARY_UNITS names those of them to
 * compile, and build joins both and returns the module with the library's licence.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { EngineRecipe, SourceArchive } from "../build/engine-recipe.ts";
import { readSources, type SourceFiles } from "../build/source-files.ts";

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
  ..."bitmap256 bitstate compile dfa mimics_pcre nfa onepass parse perl_groups prog re2".split(" "),
  ..."regexp simplify tostring unicode_casefold unicode_groups".split(" "),
].map((name) => `re2/${name}.cc`);

/** The library's sources, with the headers of Abseil that they ask for. */
export function readLibrary(folder: string): SourceFiles {
  const sources = {
    ...readSources(join(folder, "re2"), { prefix: "re2/", only: /^\w+(-inl)?\.(cc|h)$/ }),
    ...readSources(join(folder, "util"), { prefix: "util/", only: /^(rune|strutil|utf)\.(cc|h)$/ }),
  };
  // Takes the path between the quotes of each Abseil include that starts a line, so `#include
  // "absl/x.h"` gives `absl/x.h`.
  const headers = Object.values(sources).flatMap((text) =>
    [...text.matchAll(/^#include "(absl\/.+)"/gm)].map(([, path]) => path!),
  );
  // Each path becomes a file that does nothing but include abseil.h, so one header answers for all
  // of them. A path that several sources ask for is one key here.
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
    // Where two sources share a name, the later spread wins. Names that start with bench stay out
    // of the build.
    const module = await compileModule({
      files: {
        ...readLibrary(folder),
        ...readSources(join(import.meta.dirname, "../shared")),
        ...readSources(import.meta.dirname, { only: /^(?!bench).*\.(cpp|h)$/ }),
      },
      units: [...LIBRARY_UNITS, "util/rune.cc", "util/strutil.cc", "exceptions.cpp", "engine.cpp"],
      flags: ["-O2", "-DNDEBUG", "-fwasm-exceptions", "-I."],
      exports: ["malloc", "free"],
    });
    const licence = readFileSync(join(folder, "LICENSE"), "utf8");
    return { "re2.wasm": module, "licences/re2.txt": licence };
  },
};
