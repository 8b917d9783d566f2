import { EngineError } from "@sievelab/worker-client";
import type { SubstPayload, SubstWorkerOptions, SubstWorkerResult } from "../engine.ts";
import { allocate, readUtf16, readWord, writeWord } from "../shared/engine-memory.ts";
import type { Pcre2Engine } from "./pcre2-engine.ts";

const PCRE2_SUBSTITUTE_OVERFLOW_LENGTH = 0x00001000;
const PCRE2_ERROR_NOMEMORY = -48;

/** In code units; results that are neither longer than this nor than twice the subject take one pass. */
const LEAST_CAPACITY = 65_536;

/** Replaces by the library's own rules, or, to extract, returns the replacements alone. */
export function substitute(
  engine: Pcre2Engine,
  { regex, flags, testString, substString }: SubstPayload,
  { extractionMode }: SubstWorkerOptions,
): Omit<SubstWorkerResult, "time"> {
  const { module, bindings } = engine;
  const pattern = engine.compilePattern(regex, extractionMode ? `${flags}Q` : flags, {
    mode: "subst",
  });
  const subject = engine.createSubjectString(testString);
  const replacement = engine.createSubstString(substString);

  // Holds the output's room before a call and its length afterwards, both in code units.
  const lengthCell = allocate(module, 4);
  const matchContext = bindings.pcre2_match_context_create(0);
  let output = 0;

  /** Answers the number of replacements, or a negative code. */
  function run(capacity: number, options: number): number {
    module.free(output);
    output = 0;
    output = allocate(module, 2 * capacity, PCRE2_ERROR_NOMEMORY);
    writeWord(module, lengthCell, capacity);
    return bindings.pcre2_substitute(
      pattern.regex,
      subject.pointer,
      subject.length,
      0,
      options,
      0,
      matchContext,
      replacement.pointer,
      replacement.length,
      output,
      lengthCell,
    );
  }

  try {
    const capacity = Math.max(LEAST_CAPACITY, 2 * subject.length + 1);
    let count = run(capacity, pattern.matchBits | PCRE2_SUBSTITUTE_OVERFLOW_LENGTH);
    if (count === PCRE2_ERROR_NOMEMORY) {
      // The cell now says how long the output would have been.
      count = run(readWord(module, lengthCell), pattern.matchBits);
    }
    if (count < 0) throw new EngineError(count);
    return {
      result: readUtf16(module, output, readWord(module, lengthCell)),
      replacements: count,
    };
  } finally {
    module.free(output);
    module.free(lengthCell);
    bindings.pcre2_match_context_free(matchContext);
  }
}
