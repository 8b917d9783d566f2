import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { EngineRecipe, SourceArchive } from "../../build/engine-recipe.ts";
import { readSources, replaceExactly, type SourceFiles } from "../../build/source-files.ts";
import { writeUnicodeTables } from "./unicode-tables.ts";

const library: SourceArchive = {
  file: "libboost1.81-dev_1.81.0-5+deb12u1_amd64.deb",
  sha256: "bfe6d942c9fa4d68c8455e712a16fe3911f85d92959a0753cb22e5c13c2067de",
  package: "libboost1.81-dev",
  kind: "binary",
  release: "bookworm",
};

const TRAITS = "boost/regex/v5/icu.hpp";
const PARSER = "boost/regex/v5/basic_regex_parser.hpp";
const MATCHER = "boost/regex/v5/perl_matcher_non_recursive.hpp";

/** For the library and all that includes it. */
export const LIBRARY_FLAGS = [
  "-O2",
  "-I.",
  "-DBOOST_REGEX_STANDALONE",
  // Room to backtrack in long texts: 256 MB instead of 4.
  "-DBOOST_REGEX_MAX_BLOCKS=65536",
];

/** The second one, since the compiler would make a call of loops that mostly take one step. */
const MODULE_FLAGS = ["-fwasm-exceptions", "-fno-builtin-wcslen"];

/** The library consists of headers alone. */
export function readLibrary(folder: string): SourceFiles {
  return readSources(join(folder, "usr/include/boost"), {
    prefix: "boost/",
    only: /^(regex\/.*|regex|regex_fwd|cregex)\.hpp$/,
  });
}

/** What stands for the ICU library, which the Unicode support of Boost.Regex asks for. */
export function readUnicodeSupport(): SourceFiles {
  return {
    ...readSources(join(import.meta.dirname, "unicode"), { prefix: "unicode/" }),
    "unicode-tables.h": writeUnicodeTables(),
  };
}

/**
 * Makes a character an unsigned number, of which the standard library has strings, where ICU has a
 * signed one. Speed: a character class makes a text of each character that it tests, which takes no
 * memory of its own as a string, but does as a vector.
 */
function useStrings(sources: SourceFiles): SourceFiles {
  return {
    [TRAITS]: replaceExactly(
      sources[TRAITS]!,
      "make texts strings",
      /typedef std::vector<char_type> +string_type;/,
      "typedef std::u32string string_type;",
      2,
    ),
    [PARSER]: replaceExactly(
      quoteInUtf8(sources[PARSER]!),
      "keep the largest character",
      "(std::numeric_limits<charT>::max)()",
      "0x7fffffff",
      2,
    ),
  };
}

/**
 * Of the longest ways through a pattern the library takes the one on which the first groups begin earliest and reach
 * furthest, so that " *" before a group leaves the blanks to it. The first way is the one on which each part takes all
 * that it can, in a group or not, and the one that GNU's tools take. None is longer than one to the end of the text.
 */
function takeFirstOfLongest(matcher: string): string {
  const withoutEmptyRounds = replaceExactly(
    matcher,
    "end a repetition without a round that takes nothing",
    "next_count->check_null_repeat(position, rep->max);",
    `std::size_t rounds = next_count->get_count();
   if(next_count->check_null_repeat(position, rep->max) && rounds > 1 && rounds > rep->min) return false;`,
  );
  return replaceExactly(
    withoutEmptyRounds,
    "take the first of the longest ways",
    /m_has_found_match = true;\n.*== match_posix\)\n +\{\n.*maybe_assign.*\n.*match_any.*\n +return false;\n +\}/,
    `if(!m_has_found_match || m_result.length() < m_presult->length()) m_result = *m_presult;
   m_has_found_match = true;
   if(position != last) return false;`,
  );
}

/** Messages quote the pattern, each character cut down to a byte. */
function quoteInUtf8(parser: string): string {
  return replaceExactly(
    parser,
    "quote the pattern in UTF-8",
    /std::string\((m_base \+ \w+, m_base \+ \w+)\)/,
    "encode($1)",
    2,
  );
}

/** The package describes the licences of all of Boost in one file, each as an indented paragraph. */
function readLicence(folder: string): string {
  const copyright = readFileSync(join(folder, "usr/share/doc/libboost1.81-dev/copyright"), "utf8");
  const [, licence] = /^License: BSL-1\.0\n((?: .*\n)+)/m.exec(copyright) ?? [];
  if (!licence) throw new Error("Boost's copyright file does not hold its licence");
  return licence.replace(/^ \.?/gm, "");
}

/** Boost.Regex with our match-all and replace. */
export const recipe: EngineRecipe = {
  archives: [library],
  async build({ unpacked, compileModule }) {
    const folder = unpacked(library);
    const sources = readLibrary(folder);
    const module = await compileModule({
      files: {
        ...sources,
        ...readUnicodeSupport(),
        ...readSources(join(import.meta.dirname, "../../shared/source")),
        ...readSources(import.meta.dirname, { only: /^(engine\.cpp|utf8\.h)$/ }),
        ...useStrings(sources),
        [MATCHER]: takeFirstOfLongest(sources[MATCHER]!),
      },
      units: ["memory.c", "exceptions.cpp", "engine.cpp"],
      flags: [...LIBRARY_FLAGS, ...MODULE_FLAGS],
      exports: ["malloc", "free"],
    });
    return { "eregex.wasm": module, "licences/boost.txt": readLicence(folder) };
  },
};
