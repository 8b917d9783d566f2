/*
 * Turns the store into the request for a pipeline question, and the reply to it into a suggestion.
 * The request's context is kept in the suggestion and is what the reply is compared with, so the
 * marked changes refer to the layers that were sent, even if the editor has moved on since.
 */
import type {
  PipelineAssistantReply,
  PipelineAssistantRequest,
  PipelineLayer,
} from "@sievelab/schemas";
import type { RootState } from "../../store/index.ts";
import type {
  AssistantState,
  MessageAttachments,
  PipelineLayerChanges,
  PipelineSuggestion,
} from "../state/assistant-records.ts";
import { clampPipelineScope, findProposedEnd } from "./pipeline-scope.ts";

export function createPipelineQuestion(
  { regexEditor, textPipeline: { layers } }: RootState,
  { prompt, conversation, pipeline }: AssistantState,
  { selections, expectedOutput }: MessageAttachments,
): PipelineAssistantRequest {
  // The layers go in uncopied: isPipelineCheckStale compares them by identity with those in the
  // store, so a copy here would make an unapplied proposal count as stale.
  return {
    ...{ prompt, selections, expectedOutput, conversation },
    latestCandidate: pipeline.suggestion?.candidate ?? null,
    context: {
      layers,
      scope: clampPipelineScope(layers, pipeline.scope),
      defaultFlavor: regexEditor.flavor,
    },
  };
}

/** Finds the layers that a proposal changes, adds or moves, and counts those that it drops. */
export function diffPipelineLayers(
  present: readonly PipelineLayer[],
  proposed: readonly PipelineLayer[],
): PipelineLayerChanges {
  const proposedKeys = new Set(proposed.map(({ key }) => key));
  const kept = present.filter(({ key }) => proposedKeys.has(key));
  const presentKeys = new Set(kept.map(({ key }) => key));
  const keptOrder = proposed.filter(({ key }) => presentKeys.has(key));
  // Places count only the layers found on both sides, so an addition or a removal does not mark
  // its neighbours as moved. From A, B, C to A, X, C, the last layer has place 1 in both lists:
  // indices is [1] for X, and removed is 1 for B.
  const places = new Map(keptOrder.map(({ key }, index) => [key, index]));
  const isSame = (layer: PipelineLayer) => {
    const before = kept[places.get(layer.key) ?? -1];
    return before !== undefined && writeLayer(before) === writeLayer(layer);
  };
  return {
    indices: proposed.flatMap((layer, index) => (isSame(layer) ? [] : [index])),
    removed: present.length - kept.length,
  };
}

/** Two layers are the same when this is; the order of their members says nothing. */
const writeLayer = ({ settings, ...layer }: PipelineLayer) =>
  JSON.stringify([settings, ...Object.entries(layer).sort(([a], [b]) => (a < b ? -1 : 1))]);

export function createPipelineSuggestion(
  { layers }: PipelineAssistantReply,
  { context, selections, expectedOutput }: PipelineAssistantRequest,
  { messages }: AssistantState,
): PipelineSuggestion | null {
  // An empty list is still a proposal, one that drops all layers.
  if (!layers) return null;
  return {
    candidate: {
      ...{ layers, selections, expectedOutput },
      outputLayerKey: findProposedEnd(layers, context),
      verification: null,
    },
    context,
    messageIndex: messages.length + 1,
    verificationSnapshot: null,
    changes: diffPipelineLayers(context.layers, layers),
  };
}
