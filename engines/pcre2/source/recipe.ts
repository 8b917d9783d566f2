import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { EngineRecipe, SourceArchive } from "../../build/engine-recipe.ts";
import { readSources, type SourceFiles } from "../../build/source-files.ts";
import {
  addTrace,
  addTraceFields,
  dropPartialMatching,
  quickenSearch,
  splitMatcher,
} from "./matcher-changes.ts";
import { addLastGroup } from "./substitution-changes.ts";

/** Debian 12 has 10.42, which lacks PCRE2_EXTRA_CASELESS_RESTRICT (the flag r). */
const library: SourceArchive = {
  file: "pcre2_10.46.orig.tar.gz",
  sha256: "8d28d7f2c3b970c3a4bf3776bcbb5adfc923183ce74bc8df1ebaad8c1985bd07",
  package: "pcre2",
  kind: "source",
  release: "trixie",
};

/** What the library's own configuration would set; the limits are its defaults. */
export const LIBRARY_FLAGS = [
  "-O2",
  "-DHAVE_CONFIG_H",
  "-DPCRE2_CODE_UNIT_WIDTH=16",
  "-DSUPPORT_PCRE2_16",
  "-DSUPPORT_UNICODE",
  "-DHAVE_STDINT_H",
  "-DHAVE_INTTYPES_H",
  "-DHAVE_STDLIB_H",
  "-DHAVE_STRING_H",
  "-DHAVE_MEMMOVE",
  "-DLINK_SIZE=2",
  "-DHEAP_LIMIT=20000000",
  "-DMATCH_LIMIT=10000000",
  "-DMATCH_LIMIT_DEPTH=MATCH_LIMIT",
  "-DMAX_NAME_SIZE=128",
  "-DMAX_NAME_COUNT=10000",
  "-DMAX_VARLOOKBEHIND=255",
  "-DNEWLINE_DEFAULT=2",
  "-DPARENS_NEST_LIMIT=250",
  "-DPCRE2_STATIC",
  "-DPCRE2_EXPORT=",
];

const MATCHER = "pcre2_match.c";
const TRACED_MATCHER = "traced_match.c";
const FRAME_HEADER = "pcre2_intmodedep.h";
const SUBSTITUTION = "pcre2_substitute.c";

/** The library's sources for 16-bit code units, without its just-in-time compiler. */
export const LIBRARY_UNITS = [
  "auto_possess chartables chkdint compile compile_class config context error extuni find_bracket",
  "maketables match match_data newline ord2utf pattern_info script_run serialize string_utils",
  "study substitute substring tables ucd valid_utf xclass",
].flatMap((line) => line.split(" ").map((name) => `pcre2_${name}.c`));

/**
 * For the sources that copy short blocks at every step. Without the second flag the compiler would
 * turn the loops of the header back into the instructions that they avoid.
 */
const SHORT_BLOCKS = ["-include", "short_blocks.h", "-mllvm", "-disable-loop-idiom-all"];

const EXPORTED_FUNCTIONS = [
  ..."compile compile_context_create compile_context_free set_compile_extra_options".split(" "),
  ..."match_data_create_from_pattern match_data_free pattern_info code_free".split(" "),
  ..."match_context_create match_context_free set_callout get_error_message substitute".split(" "),
].map((name) => `pcre2_${name}_16`);

/** The library's sources as they are, with the files that its configuration step would make. */
export function readLibrary(folder: string): SourceFiles {
  const sources = readSources(join(folder, "src"), { only: /^[^/]+\.(c|h|generic|dist)$/ });
  return {
    ...sources,
    "config.h": "",
    "pcre2.h": sources["pcre2.h.generic"]!,
    "pcre2_chartables.c": sources["pcre2_chartables.c.dist"]!,
  };
}

/** The 16-bit PCRE2 with our match-all, and a second matcher that reports each of its steps. */
export const recipe: EngineRecipe = {
  archives: [library],
  async build({ unpacked, compileModule }) {
    const folder = unpacked(library);
    const sources = readLibrary(folder);
    const matcher = sources[MATCHER]!;
    const copying = [MATCHER, SUBSTITUTION];
    const module = await compileModule({
      files: {
        ...sources,
        ...readSources(join(import.meta.dirname, "../../shared/source")),
        ...readSources(import.meta.dirname),
        [MATCHER]: quickenSearch(dropPartialMatching(splitMatcher(matcher))),
        [TRACED_MATCHER]: addTrace(matcher),
        [SUBSTITUTION]: addLastGroup(sources[SUBSTITUTION]!),
        [FRAME_HEADER]: addTraceFields(sources[FRAME_HEADER]!),
      },
      units: [
        ...LIBRARY_UNITS.filter((file) => !copying.includes(file)),
        ...copying.map((file) => ({ file, flags: SHORT_BLOCKS })),
        { file: TRACED_MATCHER, flags: [...SHORT_BLOCKS, "-DTRACED_MATCHER"] },
        "memory.c",
        "glue.c",
      ],
      flags: LIBRARY_FLAGS,
      exports: [...EXPORTED_FUNCTIONS, "malloc", "free"],
    });
    const licence = readFileSync(join(folder, "LICENCE.md"), "utf8");
    return { "pcre2lib.wasm": module, "licences/pcre2.txt": licence };
  },
};
