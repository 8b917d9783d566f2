/*
 * Replaces matches inside the module and reads the new text back. Pattern and subject are cached
 * handles that outlive the call, while the copy of the replacement belongs to this call alone.
 */
import { EngineError } from "@sievelab/worker-client";
import type { SubstPayload, SubstWorkerOptions, SubstWorkerResult } from "../engine.ts";
import { copyUtf8ToEngine, readUtf8 } from "../shared/utf8-texts.ts";
import type { PosixEngine } from "./posix-engine.ts";

/**
 * Bits of the last argument of `ERegex_Replace`; extracting with the flag g gives 3.
 */
const REPLACE_ALL = 1;
const EXTRACT = 2;

/** Replaces by the engine's own rules, or, to extract, returns the replacements alone. */
export function substitute(
  { module, compilePattern, createSubject, describeFailure }: PosixEngine,
  { regex, flags, testString, substString }: SubstPayload,
  { flavor, extractionMode }: SubstWorkerOptions,
): Omit<SubstWorkerResult, "time"> {
  const pattern = compilePattern(regex, flags, flavor);
  const subject = createSubject(testString);
  const replacement = copyUtf8ToEngine(module, substString);
  const length = module.ERegex_Replace(
    pattern,
    subject,
    replacement.pointer,
    replacement.length,
    (flags.includes("g") ? REPLACE_ALL : 0) | (extractionMode ? EXTRACT : 0),
  );
  // Freed before the check, so that a failed run does not leave the copy behind.
  module.free(replacement.pointer);
  // A length of 0 is a valid empty result, as when "a" is replaced by nothing.
  if (length < 0) throw new EngineError(describeFailure(length, "Unknown POSIX replacement error"));
  return {
    result: readUtf8(module, module.ERegex_GetReplacement(), length),
    replacements: module.ERegex_GetReplacementCount(),
  };
}
