/*
 * Applies a proposed pipeline and takes it back, together with the scope that the assistant works
 * on. `apply` keeps the layers and scope from before, and the scope it set, in the assistant
 * state; `undo` does nothing without that record and restores from it. Both find out by the
 * identity of the layers array whether there are edits to lose, pass the answer to
 * `confirmAssistantAction`, and do their work in `onConfirm`, on state read afresh.
 */
import type { PipelineLayer } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { getFlushedState, useAppStore } from "../../store/index.ts";
import { pipelineLayersReplaced } from "../../store/pipeline/index.ts";
import { clampPipelineScope } from "../asking/pipeline-scope.ts";
import { confirmAssistantAction } from "../launching/confirm-assistant-action.tsx";
import type { PipelineScope, PipelineSuggestion } from "../state/assistant-records.ts";
import { selectAssistant } from "../state/assistant-selectors.ts";
import { pipelineAppliedChanged, pipelineScopeChanged } from "../state/assistant-slice.ts";
import { trackSuggestion } from "./track-suggestion.ts";

/**
 * Two missing scopes count as the same, since both keys are then undefined; a missing one and a
 * real one do not.
 */
const isSameScope = (a: PipelineScope | null, b: PipelineScope | null) =>
  a?.startKey === b?.startKey && a?.endKey === b?.endKey;

/** The scope among the proposed layers: the layers at its ends can be others there. */
function moveScope(
  scope: PipelineScope | null,
  { candidate, context }: PipelineSuggestion,
): PipelineScope | null {
  const { layers } = candidate;
  // A scope other than the one asked about was chosen since, so it is kept and only fitted to the
  // proposed layers.
  if (!scope || !isSameScope(scope, context.scope)) return clampPipelineScope(layers, scope);
  // Goes by place, because the proposed layer there can have another key: a scope that began at
  // place 2 begins at the proposed layer 2. If there is none, or the start is not found and the
  // place is -1, the old key stays. The end is the output layer, or the start without one.
  const start = context.layers.findIndex(({ key }) => key === scope.startKey);
  const startKey = layers[start]?.key ?? scope.startKey;
  return clampPipelineScope(layers, {
    startKey,
    endKey: candidate.outputLayerKey ?? startKey,
  });
}

/** Puts the proposed layers in the place of the present ones, and those back. */
export function usePipelineActions(suggestion: PipelineSuggestion) {
  const store = useAppStore();
  const { candidate, context } = suggestion;
  // The layers go first, as the scope refers to them by key.
  const replaceLayers = (layers: PipelineLayer[], scope: PipelineScope | null) => {
    store.dispatch(pipelineLayersReplaced(layers));
    store.dispatch(pipelineScopeChanged(scope));
  };
  return {
    apply() {
      const { layers } = getFlushedState(store).textPipeline;
      confirmAssistantAction(layers !== context.layers, {
        title: t("Overwrite pipeline?"),
        message: t("The pipeline layers have changed. Overwrite them with this suggestion?"),
        confirmText: t("Overwrite"),
        onConfirm() {
          const state = getFlushedState(store);
          // The layers about to be overwritten, with any edits made since the question, so `undo`
          // brings those back too.
          const before = state.textPipeline.layers;
          const scopeBefore = clampPipelineScope(before, selectAssistant(state).pipeline.scope);
          const scopeAfter = moveScope(scopeBefore, suggestion);
          // Hands over the candidate's own array and not a copy: `undo` compares with it to tell
          // whether the layers were edited.
          replaceLayers(candidate.layers, scopeAfter);
          store.dispatch(pipelineAppliedChanged({ before, scopeBefore, scopeAfter }));
          trackSuggestion("apply", "pipeline", "pipeline");
        },
      });
    },
    undo() {
      const state = getFlushedState(store);
      const { applied } = selectAssistant(state).pipeline;
      if (!applied) return;
      confirmAssistantAction(state.textPipeline.layers !== candidate.layers, {
        title: t("Undo pipeline change?"),
        message: t("The pipeline layers have been modified. Undo will overwrite those edits."),
        confirmText: t("Undo"),
        onConfirm() {
          const present = getFlushedState(store);
          const { scope } = selectAssistant(present).pipeline;
          const clamped = clampPipelineScope(present.textPipeline.layers, scope);
          // The old scope returns only if the present one is still what `apply` set. If the user
          // chose another since, that one is kept.
          const isUntouched = isSameScope(clamped, applied.scopeAfter);
          replaceLayers(applied.before, isUntouched ? applied.scopeBefore : scope);
          // Without the record the proposal counts as not applied, and the card offers to apply it
          // again.
          store.dispatch(pipelineAppliedChanged(null));
          trackSuggestion("undo", "pipeline", "pipeline");
        },
      });
    },
  };
}
