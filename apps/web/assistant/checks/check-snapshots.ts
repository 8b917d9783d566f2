import { arraysEqualBy } from "../../page/index.ts";
import type { RootState } from "../../store/index.ts";
import { selectAssistant } from "../state/assistant-selectors.ts";
import type { PipelineCheckSnapshot, RegexCheckSnapshot } from "./check-records.ts";

/** What a proposed pattern is tried on. */
export function takeRegexCheckSnapshot(state: RootState): RegexCheckSnapshot {
  return {
    testStrings: state.regexEditor.testStrings,
    tests: state.unitTests.tests,
    timeoutMs: state.settings.maxExecutionTime,
  };
}

/** What a proposed pipeline is tried on. */
export function takePipelineCheckSnapshot(state: RootState): PipelineCheckSnapshot {
  return {
    input: state.textPipeline.initialInput,
    timeoutMs: state.settings.maxExecutionTime,
  };
}

/** Tells whether the proposed pattern was tried on something else than the editor has now. */
export function isRegexCheckStale(state: RootState): boolean {
  const verification = selectAssistant(state).regex.suggestion?.verification;
  if (!verification) return false;
  const checked = verification.snapshot;
  const present = takeRegexCheckSnapshot(state);
  return (
    checked.timeoutMs !== present.timeoutMs ||
    !arraysEqualBy(checked.tests, present.tests) ||
    !arraysEqualBy(checked.testStrings, present.testStrings)
  );
}

/** Tells whether the proposed pipeline belongs to other layers or another input than there are now. */
export function isPipelineCheckStale(state: RootState): boolean {
  const { suggestion, applied } = selectAssistant(state).pipeline;
  if (!suggestion) return false;
  const layers = applied ? suggestion.candidate.layers : suggestion.context.layers;
  const { verificationSnapshot: checked } = suggestion;
  const present = takePipelineCheckSnapshot(state);
  return (
    state.textPipeline.layers !== layers ||
    (checked !== null &&
      (checked.input !== present.input || checked.timeoutMs !== present.timeoutMs))
  );
}
