import type { PipelineLayer } from "@sievelab/schemas";
import { createSelector } from "../create-selector.ts";
import type { RootState } from "../root-state.ts";
import type {
  LayerValidation,
  PipelineLayerResult,
  PipelineLayerStatus,
  PipelineStatus,
} from "./pipeline-state.ts";

/** What keeps a layer from running. */
export type LayerIssue =
  "missing-regex" | "regex-error" | "substitution-error" | "regex-and-substitution-error";

/** How the whole pipeline stands. */
export interface PipelineRunSummary {
  status: PipelineStatus;
  completedLayers: number;
  layerCount: number;
  /** In milliseconds. */
  totalTime: number;
  /** In the order of their layers. */
  layerIssues: LayerIssue[];
}

/** A layer with what goes into it and comes out of it. */
export interface LayerIO {
  layer: PipelineLayer;
  /** The key of the output that is the layer's input; null for the first layer. */
  inputKey: string | null;
  /** The input is what the present pipeline gives, not what an older one gave. */
  isInputCurrent: boolean;
  isOutputCurrent: boolean;
  previousLayer: PipelineLayer | null;
  result: PipelineLayerResult;
}

/** How a layer is marked: "negative" when its pattern is missing, "idle" when nothing is amiss. */
type LayerDisplayStatus = Exclude<PipelineLayerStatus, "not-run"> | "negative" | "idle";

/** Says what keeps a layer from running; null for one that can run or is left out. */
export function getLayerIssue(
  layer: PipelineLayer,
  validation: LayerValidation | null = null,
): LayerIssue | null {
  if (layer.disabled || layer.type === "text") return null;
  if (layer.regex === "") return "missing-regex";
  if (validation?.hasRegexError) {
    return validation.hasSubstitutionError ? "regex-and-substitution-error" : "regex-error";
  }
  return validation?.hasSubstitutionError ? "substitution-error" : null;
}

/** The mark of a layer: its result, or what is amiss with it before it has run. */
export function getLayerDisplayStatus(
  layer: PipelineLayer,
  result: PipelineLayerResult,
  validation: LayerValidation | null = null,
): LayerDisplayStatus {
  if (layer.disabled) return "disabled";
  if (result.status !== "not-run") return result.status;
  const issue = getLayerIssue(layer, validation);
  if (issue === null) return "idle";
  return issue === "missing-regex" ? "negative" : "error";
}

/** The number of layers before the first one that cannot run. */
export function selectRunnableLayerCount({ textPipeline }: RootState): number {
  const { layers, validation } = textPipeline;
  const index = layers.findIndex((layer) => getLayerIssue(layer, validation[layer.key]) !== null);
  return index === -1 ? layers.length : index;
}

/** Tells whether every layer can run. */
export function selectPipelineRunnable(state: RootState): boolean {
  const { length } = state.textPipeline.layers;
  return length > 0 && selectRunnableLayerCount(state) === length;
}

type PipelineRoot = Pick<RootState, "textPipeline">;

/** The summary that the pipeline panels show. */
export const selectPipelineSummary = createSelector(
  [
    (state: PipelineRoot) => state.textPipeline.layers,
    (state: PipelineRoot) => state.textPipeline.results,
    (state: PipelineRoot) => state.textPipeline.status,
    (state: PipelineRoot) => state.textPipeline.validation,
  ],
  (layers, results, status, validation): PipelineRunSummary => ({
    status,
    completedLayers: layers.filter(({ key }) => isOutputCurrent(results[key])).length,
    layerCount: layers.length,
    totalTime: layers.reduce((sum, { key }) => sum + (results[key]?.time ?? 0), 0),
    layerIssues: layers.flatMap((layer) => getLayerIssue(layer, validation[layer.key]) ?? []),
  }),
);

/** How far the run has come, in percent; null when none is under way. */
export function selectPipelineProgress(state: PipelineRoot): number | null {
  const { status, completedLayers, layerCount } = selectPipelineSummary(state);
  if (status === "queued") return 0;
  return status === "running" && layerCount > 0 ? (completedLayers / layerCount) * 100 : null;
}

/** A layer with its input and output; null when there is no such layer. */
export function selectLayerIO(
  { textPipeline }: RootState,
  layerKey: string | null,
): LayerIO | null {
  const { layers, results } = textPipeline;
  const index = layers.findIndex(({ key }) => key === layerKey);
  const layer = layers[index];
  const result = layer && results[layer.key];
  if (!result) return null;
  const previousLayer = layers[index - 1] ?? null;
  const previousResult = previousLayer && results[previousLayer.key];
  return {
    layer,
    inputKey: previousResult?.outputKey ?? null,
    isInputCurrent: !previousResult || isOutputCurrent(previousResult),
    isOutputCurrent: isOutputCurrent(result),
    previousLayer,
    result,
  };
}

function isOutputCurrent(result: PipelineLayerResult | undefined): boolean {
  return result?.status === "success" || result?.status === "disabled";
}
