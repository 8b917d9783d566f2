/*
 * Turns requests made of JavaScript strings into calls of the module's regex functions, which take
 * addresses and lengths. A run first gets the handle of its compiled pattern from a cache of one
 * entry, then writes its texts into borrowed memory, makes the call and has check turn a negative
 * answer into an EngineError. Results are copied into JavaScript values before the borrowed memory
 * is given back.
 */
import { EngineError } from "@sievelab/worker-client";
import type { SubstWorkerResult } from "../engine.ts";
import { EngineErrorCode } from "../engine-error-codes.ts";
import { createUniformGroupLayout, type PackedMatchResult } from "../packed-match-result.ts";
import { readWord } from "../shared/engine-memory.ts";
import { createOneEntryCache } from "../shared/one-entry-cache.ts";
import { readUtf8 } from "../shared/utf8-texts.ts";
import { withBorrowedMemory } from "./borrowed-memory.ts";
import { PythonFailure, type PythonModule } from "./source/regex-calls.ts";

export type PythonEngine = ReturnType<typeof createPythonEngine>;

/** Stands where a group without a name would have the length of its name. */
const NO_NAME = 0xffffffff;

/** One Python engine with the latest pattern that was handed to it. */
export function createPythonEngine(module: PythonModule) {
  const compile = createOneEntryCache(
    (pattern: string, flags: string) => {
      // The texts are needed only during the call, which decodes them into Python's own strings;
      // the handle outlives them.
      const handle = withBorrowedMemory(module, ({ addText }) =>
        module.svlb_regex_compile(...addText(pattern), ...addText(flags)),
      );
      // Has to come before check, which lets 0 pass as a success.
      if (handle === 0) throw new EngineError("Failed to compile Python pattern");
      check("svlb_regex_compile", handle);
      // Until this function returns, nobody else knows the handle, so a failure while reading the
      // names must free it here.
      try {
        return { handle, groupNames: readGroupNames(handle) };
      } catch (error) {
        module.svlb_regex_free(handle);
        throw error;
      }
    },
    ({ handle }) => module.svlb_regex_free(handle),
  );

  /** Indexed by group number, with 0 for the whole match. */
  function readGroupNames(handle: number): (string | null)[] {
    const groupCount = check("svlb_regex_group_count", module.svlb_regex_group_count(handle));
    return withBorrowedMemory(module, ({ addBlockCell }) => {
      const cell = addBlockCell();
      check("svlb_regex_group_names_buf", module.svlb_regex_group_names_buf(handle, cell));
      // The block holds the number of names, then their lengths, then the names without gaps. For
      // (?P<y>b)|(c) at address B, the lengths begin at B + 4 and the names at B + 16, behind
      // three lengths of 4 bytes.
      const lengths = readWord(module, cell) + 4;
      let end = lengths + 4 * (groupCount + 1);
      return Array.from({ length: groupCount + 1 }, (_, group) => {
        const length = readWord(module, lengths + 4 * group);
        if (length === NO_NAME) return null;
        // Moves on to the end of this name, from which its start is counted back. Groups must be
        // visited in order, as each name's place follows from the lengths before it.
        end += length;
        return readUtf8(module, end - length, length);
      });
    });
  }

  return {
    module,

    /** Finds all matches, or without the flag g the first one. */
    runMatch(pattern: string, flags: string, subject: string): PackedMatchResult {
      const { handle, groupNames } = compile(pattern, flags);
      return withBorrowedMemory(module, ({ addText, addBlockCell }) => {
        const cell = addBlockCell();
        const text = addText(subject);
        const length = check(
          "svlb_regex_match_buf",
          module.svlb_regex_match_buf(handle, ...text, isGlobal(flags), cell),
        );
        // The view is made after the call, since growing the memory detaches the buffer that was
        // there before. The length comes in bytes: two matches of three groups take 2 + 2 * 3 * 4
        // = 26 words, or 104 bytes.
        const words = new Int32Array(module.memory.buffer, readWord(module, cell), length / 4);
        return { ...unpackMatches(words), groupNames };
      });
    },

    /** Replaces by Python's own rules (\1, \g<name>, …). */
    runReplace(
      pattern: string,
      flags: string,
      subject: string,
      replacement: string,
    ): Omit<SubstWorkerResult, "time"> {
      const { handle } = compile(pattern, flags);
      return withBorrowedMemory(module, ({ addText, addCell, addBlockCell }) => {
        const resultCell = addBlockCell();
        const countCell = addCell();
        const texts = [...addText(subject), ...addText(replacement)] as const;
        const length = check(
          "svlb_regex_replace_buf",
          module.svlb_regex_replace_buf(handle, ...texts, isGlobal(flags), resultCell, countCell),
        );
        // The length is that of the new text in bytes, without the count, which has a cell of its
        // own. An empty text gives 0, which is no failure.
        return {
          result: readUtf8(module, readWord(module, resultCell), length),
          replacements: readWord(module, countCell),
        };
      });
    },
  };
}

const isGlobal = (flags: string) => (flags.includes("g") ? 1 : 0);

/** Passes on what a call answered, unless it failed. */
function check(call: string, answer: number): number {
  // Handles are addresses, and the limit on the memory keeps these below 2 GB, so that none looks
  // negative.
  if (answer >= 0) return answer;
  if (answer === PythonFailure.OUT_OF_MEMORY) {
    throw new EngineError(EngineErrorCode.ENGINE_MEMORY_ERROR);
  }
  if (answer === PythonFailure.TOO_LARGE) throw new EngineError("regular expression is too large");
  throw new EngineError(`${call} failed: ${answer}`);
}

/** The engine writes the positions of a group in code points and in UTF-16 side by side. */
function unpackMatches(words: Int32Array) {
  const [matchCount = 0, groupCount = 0] = words;
  const offsets = new Int32Array(2 * matchCount * groupCount);
  const utf16Offsets = new Int32Array(offsets.length);
  // Each group takes four words in the source and two in either target: 2, 3, 3, 4 becomes 2, 3 in
  // offsets and 3, 4 in utf16Offsets. Without matches both arrays stay empty.
  for (let target = 0, source = 2; target < offsets.length; target += 2, source += 4) {
    offsets[target] = words[source]!;
    offsets[target + 1] = words[source + 1]!;
    utf16Offsets[target] = words[source + 2]!;
    utf16Offsets[target + 1] = words[source + 3]!;
  }
  return { offsets, utf16Offsets, ...createUniformGroupLayout(matchCount, groupCount) };
}
