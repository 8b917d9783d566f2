import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { EngineRecipe, SourceArchive } from "../../build/engine-recipe.ts";
import { readSources, type SourceFiles } from "../../build/source-files.ts";
import {
  dropPartialMatching,
  dropShortestLength,
  quickenSearch,
  splitMatcher,
} from "./matcher-changes.ts";

const library: SourceArchive = {
  file: "pcre3_8.39.orig.tar.bz2",
  sha256: "b858099f82483031ee02092711689e7245586ada49e534a06e678b8ea9549e8b",
  package: "pcre3",
  kind: "source",
  release: "bookworm",
};

/** What the library's own configuration would set; the limits are its defaults. */
export const LIBRARY_FLAGS = [
  "-O2",
  "-DHAVE_CONFIG_H",
  "-DSUPPORT_PCRE16",
  "-DSUPPORT_UTF",
  "-DSUPPORT_UCP",
  "-DHAVE_STDINT_H",
  "-DHAVE_INTTYPES_H",
  "-DHAVE_STDLIB_H",
  "-DHAVE_STRING_H",
  "-DHAVE_MEMMOVE",
  "-DSTDC_HEADERS",
  "-DLINK_SIZE=2",
  "-DMATCH_LIMIT=10000000",
  "-DMATCH_LIMIT_RECURSION=MATCH_LIMIT",
  "-DMAX_NAME_SIZE=32",
  "-DMAX_NAME_COUNT=10000",
  "-DNEWLINE=10",
  "-DPARENS_NEST_LIMIT=250",
  "-DPCRE_STATIC",
];

const MATCHER = "pcre_exec.c";
const STUDY = "pcre_study.c";

/** The library's sources for 16-bit code units, without its just-in-time compiler. */
export const LIBRARY_UNITS = [
  "byte_order chartables compile exec fullinfo globals newline ord2utf16 string_utils study tables",
  "ucd valid_utf16 xclass",
].flatMap((line) => line.split(" ").map((name) => `pcre16_${name}.c`));

/** The library's sources as they are, with the files that its configuration step would make. */
export function readLibrary(folder: string): SourceFiles {
  const sources = readSources(folder, { only: /^[^/]+\.(c|h|generic|dist)$/ });
  return {
    ...sources,
    "config.h": "",
    "pcre.h": sources["pcre.h.generic"]!,
    "pcre_chartables.c": sources["pcre_chartables.c.dist"]!,
  };
}

/** The 16-bit PCRE with our match-all. */
export const recipe: EngineRecipe = {
  archives: [library],
  async build({ unpacked, compileModule }) {
    const folder = unpacked(library);
    const sources = readLibrary(folder);
    const module = await compileModule({
      files: {
        ...sources,
        [MATCHER]: quickenSearch(dropPartialMatching(splitMatcher(sources[MATCHER]!))),
        [STUDY]: dropShortestLength(sources[STUDY]!),
        ...readSources(join(import.meta.dirname, "../../shared/source")),
        ...readSources(import.meta.dirname),
      },
      units: [...LIBRARY_UNITS, "memory.c", "glue.c"],
      // Without this flag a match would recurse on the call stack, which is small here.
      flags: [...LIBRARY_FLAGS, "-DNO_RECURSE"],
      exports: ["pcre16_compile", "pcre16_fullinfo", "malloc", "free"],
    });
    const licence = readFileSync(join(folder, "LICENCE"), "utf8");
    return { "pcrelib.wasm": module, "licences/pcre.txt": licence };
  },
};
