import type { PipelineAssistantRequest, PipelineLayer } from "@sievelab/schemas";
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { clamp } from "../../page/index.ts";
import { getLayerOperationLabel } from "../../store/pipeline/index.ts";
import type { PipelineScope } from "../state/assistant-records.ts";

type Layers = readonly PipelineLayer[];

const MOST_LAYERS = ASSISTANT_LIMITS.pipelineLayers;

/** Where a scope begins and ends among the layers; null when it is none of them. */
export function findScope(
  layers: Layers,
  scope: PipelineScope,
): [start: number, end: number] | null {
  const start = layers.findIndex(({ key }) => key === scope.startKey);
  const end = layers.findIndex(({ key }) => key === scope.endKey);
  return start === -1 || end < start ? null : [start, end];
}

export function getScope(layers: Layers, start: number, end: number): PipelineScope | null {
  const [first, last] = [layers[start], layers[end]];
  const isWhole = start === 0 && end === layers.length - 1;
  return isWhole || !first || !last ? null : { startKey: first.key, endKey: last.key };
}

/**
 * The scope as it is sent: of a long pipeline never more than a window of so many layers, and what is
 * left of it when one of its ends is gone or has been moved.
 */
export function clampPipelineScope(
  layers: Layers,
  scope: PipelineScope | null,
): PipelineScope | null {
  if (layers.length < 2) return null;
  if (layers.length <= MOST_LAYERS) {
    const isEnd = ({ key }: PipelineLayer) => key === scope?.startKey || key === scope?.endKey;
    return getScope(layers, layers.findIndex(isEnd), layers.findLastIndex(isEnd));
  }
  const wanted = layers.findIndex(({ key }) => key === scope?.startKey);
  const start = clamp(wanted, 0, layers.length - MOST_LAYERS);
  return getScope(layers, start, start + MOST_LAYERS - 1);
}

/** The layer that ends the scope of a question in its answer: the same one, or what stands in its place. */
export function findProposedEnd(
  proposed: Layers,
  { layers, scope }: PipelineAssistantRequest["context"],
): string | null {
  if (!scope || proposed.some(({ key }) => key === scope.endKey)) return scope?.endKey ?? null;
  const end = layers.findIndex(({ key }) => key === scope.endKey);
  return proposed.at(end - layers.length)?.key ?? null;
}

export const getLayerName = ({ name, operation }: PipelineLayer) =>
  name || getLayerOperationLabel(operation);

/** Names the layers that may change. */
export function getPipelineScopeLabel(layers: Layers, scope: PipelineScope | null): string {
  if (!scope) return t("Entire pipeline");
  const range = findScope(layers, scope);
  if (!range) return t("Choose scope");
  const [start, end] = range;
  return start === end
    ? `${start + 1}. ${getLayerName(layers[start]!)}`
    : t("Layers {1}–{2}", start + 1, end + 1);
}
