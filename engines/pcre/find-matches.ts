import { EngineError } from "@sievelab/worker-client";
import type { MatchFindings, MatchPayload, MatchWorkerOptions } from "../engine.ts";
import { compileForSteps } from "../shared/compile-for-steps.ts";
import { readWord, writeWord } from "../shared/engine-memory.ts";
import { readMatchTables } from "../shared/match-getters.ts";
import type { PcreEngine } from "./pcre-engine.ts";

/** Runs a pattern over the test string, with a count of steps when asked for. */
export function findMatches(
  { module, compilePattern, createSubject }: PcreEngine,
  { regex, flags, testString }: MatchPayload,
  { calculateSteps }: Pick<MatchWorkerOptions, "calculateSteps">,
): MatchFindings {
  const { pattern, countsSteps } = compileForSteps(calculateSteps, (isCounting) =>
    // The flag C makes the library call out at every item of the pattern.
    compilePattern(regex, isCounting ? `${flags}C` : flags),
  );

  // The time is that of the match alone, however long the pattern took to compile.
  const startTime = performance.now();
  const subject = createSubject(testString);
  const stepCounter = module.getStepCounterAddress();
  writeWord(module, stepCounter, 0);
  const result = module.SVLB_PCRE16_MatchAll(
    pattern.regex,
    module.getExtraAddress(),
    subject,
    testString.length,
    pattern.globalMatch ? 1 : 0,
    0,
  );
  if (result < 0) throw new EngineError(result);
  return {
    packedMatchResult: {
      ...readMatchTables(module),
      ...(pattern.groupNames && { groupNames: pattern.groupNames }),
    },
    steps: countsSteps ? readWord(module, stepCounter) : null,
    time: performance.now() - startTime,
  };
}
