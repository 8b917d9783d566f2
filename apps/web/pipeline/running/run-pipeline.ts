import type { UnknownAction } from "@reduxjs/toolkit";
import type { AppStore, RootState } from "../../store/index.ts";
import {
  inputMeasured,
  layerFailed,
  layerSkipped,
  layerStarted,
  layerSucceeded,
  type PipelineText,
  pipelineOutputs,
  runCompleted,
  runStarted,
  selectLayerIO,
  selectRunnableLayerCount,
  type TextMetrics,
} from "../../store/pipeline/index.ts";
import { measureText } from "../operations/text-lines.ts";
import { keepOutput } from "../texts/kept-outputs.ts";
import type { LayerRunner } from "./layer-runner.ts";

/** What the next layer works on. */
interface LayerInput {
  text: PipelineText;
  /** Names the text among the kept outputs; null for the pipeline's own input. */
  key: string | null;
  metrics: TextMetrics;
}

/**
 * Runs the layers whose output is not current, up to the first one that cannot run. Every report names
 * the revision that the run was started for: the store drops those that an edit has overtaken. The one
 * that ends the run is given back, or null when the run was given up.
 */
export async function runPipeline(
  { dispatch, getState }: Pick<AppStore, "dispatch" | "getState">,
  layerRunner: Pick<LayerRunner, "run">,
  signal: AbortSignal,
): Promise<UnknownAction | null> {
  const state = getState();
  const { layers, executionRevision: revision } = state.textPipeline;
  if (revision === null) return null;
  const runnableLayerCount = selectRunnableLayerCount(state);
  const timeoutMs = state.settings.maxExecutionTime;
  dispatch(runStarted({ revision, runnableLayerCount }));

  let { input, currentCount } = findFirstInput(state);
  if (input.key === null) dispatch(inputMeasured({ revision, metrics: input.metrics }));

  // A layer is reported once the next one runs: that need not wait until the page is drawn.
  let reportLast = () => {};
  for (const layer of layers.slice(currentCount, runnableLayerCount)) {
    const before = input;
    const { text, metrics: inputMetrics } = before;
    const progress = { revision, layerKey: layer.key };
    if (layer.disabled) {
      reportLast();
      reportLast = () => {
        before.key ??= keepOutput(text);
        dispatch(layerSkipped({ ...progress, outputKey: before.key, metrics: inputMetrics }));
      };
      continue;
    }
    const run = layerRunner.run(text, layer, { signal, timeoutMs });
    reportLast();
    dispatch(layerStarted({ ...progress, inputMetrics }));
    const result = await run;
    if (result.status === "aborted") return null;
    if (result.status === "error") return layerFailed({ ...progress, failure: result.error });

    const { output, effect, metrics: outputMetrics, time } = result.data;
    const after: LayerInput = { text: output, key: null, metrics: outputMetrics };
    input = after;
    reportLast = () => {
      // A text that did not change is kept once.
      const outputKey = (output === text ? before.key : null) ?? keepOutput(output);
      after.key = outputKey;
      dispatch(
        layerSucceeded({ ...progress, outputKey, outputMetrics, effect, inputMetrics, time }),
      );
    };
  }
  reportLast();
  return runCompleted({ revision, isComplete: runnableLayerCount === layers.length });
}

/** Counts the layers whose output is current, and gives what goes into the next one. */
function findFirstInput(state: RootState): { input: LayerInput; currentCount: number } {
  const { layers, initialInput, inputMetrics } = state.textPipeline;
  const metrics = inputMetrics ?? measureText(initialInput);
  let input: LayerInput = { text: initialInput, key: null, metrics };
  for (const [index, { key: layerKey }] of layers.entries()) {
    const io = selectLayerIO(state, layerKey);
    const { outputKey: key = null, outputMetrics = null } = io?.isOutputCurrent ? io.result : {};
    const text = key === null ? undefined : pipelineOutputs.get(key);
    if (text === undefined || !outputMetrics) return { input, currentCount: index };
    input = { text, key, metrics: outputMetrics };
  }
  return { input, currentCount: layers.length };
}
