import { EngineError } from "@sievelab/worker-client";
import type { SubstWorkerResult } from "../engine.ts";
import { EXTRACTION_RESULT_SEPARATOR, joinExtractedPieces } from "../javascript/extraction.ts";
import { createUniformGroupLayout, type PackedMatchResult } from "../packed-match-result.ts";
import { createOneEntryCache } from "../shared/one-entry-cache.ts";
import type { RustModule } from "./rust-module.ts";
import { unescapeStringLiteral } from "./string-literal.ts";

type Substitution = Omit<SubstWorkerResult, "time">;

/** Of raw strings: the double quote stands for one without hashes. */
const delimiters = new Set(['"', "#", "##", "###", "####"]);

/** One Rust engine with the latest pattern that was handed to it. */
export function createRustEngine(module: RustModule) {
  /** Throws the crate's message for a pattern that it refuses. */
  function compile(pattern: string, flags: string): number {
    try {
      return module.compile(toInlineFlags(flags) + pattern);
    } catch (error) {
      // The message quotes the pattern: without the flags, if it is wrong without them too.
      module.free(module.compile(pattern));
      throw error;
    }
  }

  const compilePattern = createOneEntryCache(
    (pattern: string, flags: string, delimiter: string) => {
      if (!delimiters.has(delimiter)) {
        throw new EngineError(`Unknown Rust delimiter '${delimiter}'`);
      }
      const regex = compile(pattern, flags);
      return { regex, groupNames: module.readGroupNames(regex) };
    },
    ({ regex }) => module.free(regex),
  );

  function replace(regex: number, flags: string, subject: string, template: string): string {
    return module.replace(regex, subject, template, flags.includes("g"));
  }

  return {
    module,

    /** Finds all matches, or without the flag g the first one. */
    runMatch(
      pattern: string,
      flags: string,
      delimiter: string,
      subject: string,
    ): PackedMatchResult {
      const { regex, groupNames } = compilePattern(pattern, flags, delimiter);
      const offsets = module.findCaptures(regex, subject, flags.includes("g"));
      const matchCount = offsets.length / (2 * groupNames.length);
      return { offsets, groupNames, ...createUniformGroupLayout(matchCount, groupNames.length) };
    },

    /** Replaces by the crate's own rules ($1, $name, …); the replacement is written as a string literal. */
    runReplace(
      pattern: string,
      flags: string,
      delimiter: string,
      subject: string,
      replacement: string,
    ): Substitution {
      const { regex } = compilePattern(pattern, flags, delimiter);
      const result = replace(regex, flags, subject, unescapeStringLiteral(replacement));
      return { result, replacements: module.countMatches(regex, subject, flags.includes("g")) };
    },

    /** The expanded replacements alone, joined. */
    runReplaceList(
      pattern: string,
      flags: string,
      delimiter: string,
      subject: string,
      replacement: string,
    ): Substitution {
      const { regex } = compilePattern(pattern, flags, delimiter);
      const template =
        EXTRACTION_RESULT_SEPARATOR +
        unescapeStringLiteral(replacement) +
        EXTRACTION_RESULT_SEPARATOR;
      return joinExtractedPieces(replace(regex, flags, subject, template));
    },
  };
}

/** The crate knows flags only as part of a pattern, and has Unicode mode on unless told otherwise. */
function toInlineFlags(flags: string): string {
  const letters = [...flags].filter((flag) => !"gu".includes(flag)).join("");
  const inline = flags.includes("u") ? letters : `${letters}-u`;
  return inline === "" ? "" : `(?${inline})`;
}
