import { EngineError } from "@sievelab/worker-client";
import type { MatchFindings, MatchPayload, MatchWorkerOptions } from "../engine.ts";
import { compileForSteps } from "../shared/compile-for-steps.ts";
import { allocate, readTerminatedUtf16 } from "../shared/engine-memory.ts";
import { readMarkPointers, readMatchTables } from "../shared/match-getters.ts";
import type { Pcre2Engine } from "./pcre2-engine.ts";
import { createTraceRecorder } from "./trace-recorder.ts";

/**
 * Runs a pattern over the test string, with a trace or a count of steps when asked for. A trace goes
 * before a count, and a traced run reports no engine error: the trace shows how it ended.
 */
export function findMatches(
  engine: Pcre2Engine,
  { regex, flags, testString }: MatchPayload,
  options: MatchWorkerOptions,
): MatchFindings {
  const { module, bindings } = engine;
  const { isDebugging, debugEventLimit, debugRecordCaptures } = options;
  const { pattern, countsSteps } = compileForSteps(
    options.calculateSteps && !isDebugging,
    (calculateSteps) =>
      engine.compilePattern(regex, flags, { mode: "match", isDebugging, calculateSteps }),
  );
  const subject = engine.createSubjectString(testString);
  const { matchContext, matchData, namedGroupNames } = pattern;
  if (matchContext === 0 || matchData === 0) {
    throw new EngineError("Match context is unavailable for this pattern.");
  }

  const recorder = isDebugging
    ? createTraceRecorder(module, namedGroupNames, debugEventLimit, debugRecordCaptures)
    : null;
  const stepCounter = countsSteps ? allocate(module, 8) : 0;
  try {
    if (countsSteps) {
      new DataView(module.memory.buffer).setBigUint64(stepCounter, 0n, true);
      bindings.setStepCountingCallout(matchContext, stepCounter);
    }
    bindings.setDebugCallback(recorder?.record ?? null);
    const result = bindings.matchAll(
      pattern.regex,
      subject.pointer,
      subject.length,
      matchData,
      matchContext,
      pattern.globalMatch ? 1 : 0,
      0,
    );
    if (result < 0 && !isDebugging) throw new EngineError(result);

    return {
      packedMatchResult: {
        ...readMatchTables(module),
        groupNames: namedGroupNames,
        marks: regex.includes(VERB_START) ? readMarks(engine) : {},
      },
      debugTrace: recorder?.trace ?? null,
      steps: countsSteps
        ? Number(new DataView(module.memory.buffer).getBigUint64(stepCounter, true))
        : null,
    };
  } finally {
    bindings.setDebugCallback(null);
    // The context stays with the cached pattern, the counter does not.
    bindings.pcre2_set_callout(matchContext, 0, 0);
    module.free(stepCounter);
  }
}

/** Only a verb can set a mark. Most patterns have none, but very many matches. */
const VERB_START = "(*";

/** The names of the marks in force, by the index of the match. */
function readMarks({ module }: Pcre2Engine): Record<number, string> {
  const marks: Record<number, string> = {};
  // Many matches share few marks.
  const names = new Map<number, string>();
  readMarkPointers(module).forEach((address, match) => {
    if (address === 0) return;
    const name = names.get(address) ?? readTerminatedUtf16(module, address);
    names.set(address, name);
    marks[match] = name;
  });
  return marks;
}
