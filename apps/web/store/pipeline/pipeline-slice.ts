/*
 * Keeps the Redux state of a text pipeline, an input text with an ordered list of layers, and the
 * progress of runs over it. Edits that can change an output end in `invalidateLayersFrom`, which
 * raises `executionInputRevision`, ends the current run and marks results stale from the edited
 * layer on. A run takes that number as `executionRevision`, and its layer reports are dropped once
 * the two no longer match. `results` must hold an entry for each layer before a helper walks the
 * layers, so reducers that add or replace layers write the results first.
 */
import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { PipelineLayer } from "@sievelab/schemas";
import { shallowEqual } from "react-redux";
import { reorderByKeys, type WithoutKey, withNewKey } from "../../page/index.ts";
import { pickRegexData, selectedRegexTokenChanged } from "../active-regex/regex-source.ts";
import { getWritten } from "../active-regex/written-pattern.ts";
import { workspaceClosed, workspaceLoaded } from "../workspace/workspace-actions.ts";
import {
  type RegexLayerEdits,
  withOperation,
  writePattern,
  writeSubstitution,
  writeValidation,
} from "./layer-edits.ts";
import type { LayerEffect, LayerError, LayerOperation, TextMetrics } from "./pipeline-layers.ts";
import {
  createLayerResult,
  createLayerResults,
  initialTextPipelineState,
  type PipelineLayerResult,
  type TextPipelineState,
} from "./pipeline-state.ts";

/** In UTF-16 code units, without the blanks around it. */
const MAX_LAYER_NAME_LENGTH = 120;

/** A change of a layer's operation, or of the settings that its present operation has. */
type LayerSettingsChange = { layerKey: string } & (
  | { operation: LayerOperation }
  | { settings: PipelineLayer["settings"] }
);

/** What a run reports of one layer. */
type LayerProgress<Report> = PayloadAction<{ revision: number; layerKey: string } & Report>;

const textPipelineSlice = createSlice({
  name: "textPipeline",
  initialState: initialTextPipelineState,
  reducers: {
    pipelineLayersReplaced(state, { payload: layers }: PayloadAction<PipelineLayer[]>) {
      state.layers = layers;
      state.results = createLayerResults(layers);
      state.validation = {};
      state.written = {};
      state.former = {};
      state.selectedRegexTokenId = null;
      // Looks the selection up in the new layers, so it has to come after they are assigned. A key
      // that survives the replacement stays selected.
      if (findLayerIndex(state, state.selectedLayerKey) === -1) state.selectedLayerKey = null;
      invalidateLayersFrom(state, 0);
    },

    pipelineReset: () => initialTextPipelineState,

    layerSelected(state, { payload: key }: PayloadAction<string | null>) {
      // An unknown key leaves the selection as it is, while null is a valid choice and selects the
      // input.
      if (key === null || findLayerIndex(state, key) !== -1) selectLayer(state, key);
    },

    /** Adds a layer behind another one, or at the end without `afterLayerKey`, and selects it. */
    layerAdded: {
      reducer(
        state,
        {
          payload: { layer, afterLayerKey },
        }: PayloadAction<{ layer: PipelineLayer; afterLayerKey: string | null }>,
      ) {
        // With three layers, null gives index 3, the key of the second layer gives 2, and a key
        // that is not found gives -1 + 1 = 0, which puts the layer first.
        const index =
          afterLayerKey === null ? state.layers.length : findLayerIndex(state, afterLayerKey) + 1;
        state.layers.splice(index, 0, layer);
        // Must precede the invalidation below, which reads the status of every layer from `index`
        // on and would throw on a layer without a result.
        state.results[layer.key] = createLayerResult();
        selectLayer(state, layer.key);
        invalidateLayersFrom(state, index);
      },
      // The key is made here, before the action is dispatched, so that the reducer itself stays
      // pure and gives the same state when the action is replayed.
      prepare: (added: { layer: WithoutKey<PipelineLayer>; afterLayerKey: string | null }) => ({
        payload: { layer: withNewKey(added.layer), afterLayerKey: added.afterLayerKey },
      }),
    },

    layerSettingsChanged(state, { payload }: PayloadAction<LayerSettingsChange>) {
      const index = findLayerIndex(state, payload.layerKey);
      const layer = state.layers[index];
      if (!layer) return;
      if ("settings" in payload) {
        // Equal settings return early, so that a form that reports an unchanged value does not
        // make finished results stale.
        if (shallowEqual(layer.settings, payload.settings)) return;
        // The caller edits the operation that the layer has, so these are settings of its kind.
        Object.assign(layer, { settings: payload.settings });
      } else {
        const former = state.former[layer.key] ?? [];
        const changed = withOperation(layer, payload.operation, former);
        if (!changed) return;
        // Keeps one former layer per operation. If a layer leaves operation A with the history [B,
        // older A], the older A is dropped and the history becomes [A, B].
        const others = former.filter(({ operation }) => operation !== layer.operation);
        state.former[layer.key] = [layer, ...others];
        state.layers[index] = changed;
        const validation = state.validation[layer.key];
        // `layer` is still the one from before the change, so this covers a switch to
        // `filter-lines` as well as one away from it. An error found under the old operation does
        // not carry over.
        if (validation && [layer.operation, changed.operation].includes("filter-lines")) {
          validation.hasSubstitutionError = false;
        }
      }
      // Both branches end here. The layers behind this one go stale too, since their input derives
      // from its output.
      invalidateLayersFrom(state, index);
    },

    /** Removes a layer; the one that takes its place takes over the selection. */
    layerRemoved(state, { payload: key }: PayloadAction<string>) {
      const index = findLayerIndex(state, key);
      if (index === -1) return;
      state.layers.splice(index, 1);
      // Everything stored under the key goes with the layer; a later layer gets a key of its own
      // and could not reach these entries.
      delete state.results[key];
      delete state.validation[key];
      delete state.written[key];
      delete state.former[key];
      if (state.selectedLayerKey === key) {
        // After the splice `index` points at the follower. Of a, b, c, removing b selects c,
        // removing c selects b, and removing the sole layer selects null.
        selectLayer(state, (state.layers[index] ?? state.layers.at(-1))?.key ?? null);
      }
      // When the last layer was removed there is no result left to mark, but the revision still
      // rises and a run in progress still ends.
      invalidateLayersFrom(state, index);
    },

    layersReordered(state, { payload: keys }: PayloadAction<string[]>) {
      const previous = state.layers;
      const reordered = reorderByKeys(previous, keys);
      // Compares by identity, position by position. Going from a, b, c, d to a, c, b, d gives 1: a
      // keeps its result, while d goes stale although it has not moved, because what reaches it
      // may differ.
      const firstChange = reordered.findIndex((layer, index) => layer !== previous[index]);
      if (firstChange === -1) return;
      state.layers = reordered;
      invalidateLayersFrom(state, firstChange);
    },

    layerRenamed(
      state,
      { payload: { layerKey, name } }: PayloadAction<{ layerKey: string; name: string | null }>,
    ) {
      const layer = state.layers[findLayerIndex(state, layerKey)];
      const trimmed = name?.trim() || null;
      // A name of 120 units is accepted and one of 121 is refused whole, not cut. A blank name
      // becomes null and clears the old one. Results stay current, since a name has no effect on
      // the output.
      if (!layer || (trimmed && trimmed.length > MAX_LAYER_NAME_LENGTH)) return;
      layer.name = trimmed;
    },

    layerDisabledChanged(
      state,
      { payload: { layerKey, disabled } }: PayloadAction<{ layerKey: string; disabled: boolean }>,
    ) {
      const index = findLayerIndex(state, layerKey);
      const layer = state.layers[index];
      if (!layer || layer.disabled === disabled) return;
      layer.disabled = disabled;
      invalidateLayersFrom(state, index);
    },

    layerParsingStarted(state, { payload: layerKey }: PayloadAction<string>) {
      const validation = state.validation[layerKey];
      // The error flags keep the findings of the previous parse; a layer without a record has
      // nothing to mark.
      if (validation) validation.hasParsed = false;
    },

    /** Writes what was typed into a regex layer, together with the parses of it. */
    layerEditsPublished(
      state,
      { payload: { layerKey, ...edits } }: PayloadAction<{ layerKey: string } & RegexLayerEdits>,
    ) {
      const index = findLayerIndex(state, layerKey);
      const layer = state.layers[index];
      if (layer?.type !== "regex") return;
      // Read before `writePattern` gets the layer, as is the flavour comparison below, since both
      // need the values from before the edit.
      const written = getWritten(pickRegexData(layer), state.written[layerKey]);
      if (edits.flavor && edits.flavor !== layer.flavor) state.written[layerKey] = written;
      const isOtherPattern = writePattern(layer, edits, written);
      const isOtherSubstitution = writeSubstitution(layer, edits.substitution);
      // A selected token belongs to the old pattern, so its id means nothing in the new one.
      if (isOtherPattern && layerKey === state.selectedLayerKey) state.selectedRegexTokenId = null;
      // Edits that bring new parses but the same texts leave the results alone.
      if (isOtherPattern || isOtherSubstitution) invalidateLayersFrom(state, index);

      // Findings about another pattern no longer hold, so all flags start again. This also
      // guarantees the record that the lines below rely on.
      if (isOtherPattern || !state.validation[layerKey]) {
        state.validation[layerKey] = {
          hasParsed: false,
          hasRegexError: false,
          hasSubstitutionError: false,
        };
      }
      const validation = state.validation[layerKey]!;
      // Clears the old finding before `writeValidation` runs, so that what the new edits report is
      // written last.
      if (isOtherSubstitution) validation.hasSubstitutionError = false;
      writeValidation(validation, layer, edits);
    },

    initialInputChanged(state, { payload }: PayloadAction<string>) {
      if (state.initialInput === payload) return;
      state.initialInput = payload;
      state.inputMetrics = null;
      invalidateLayersFrom(state, 0);
    },

    /** What timed out, or still runs, may end otherwise under another limit. */
    executionLimitChanged(state) {
      // With success, disabled, error, blocked this gives 2, and the first two results are kept.
      // If all layers have finished it gives -1, and not even the revision rises.
      const index = state.layers.findIndex(
        ({ key }) => !["success", "disabled"].includes(getResult(state, key).status),
      );
      if (index !== -1) invalidateLayersFrom(state, index);
    },

    runRequested(state) {
      state.executionRevision = state.executionInputRevision;
      state.status = "queued";
    },

    /** Begins a run of the first `runnableLayerCount` layers; current results are kept. */
    runStarted(
      state,
      { payload }: PayloadAction<{ revision: number; runnableLayerCount: number }>,
    ) {
      // Compares with the input revision and not with `executionRevision`, so a start counts even
      // without a preceding `runRequested`, but not after an edit has raised the number.
      if (payload.revision !== state.executionInputRevision) return;
      state.executionRevision = payload.revision;
      state.status = "running";
      state.layers.forEach(({ key }, index) => {
        const { status, outputKey } = getResult(state, key);
        if (status === "success" || status === "disabled") return;
        // If the first of three layers has succeeded and the count is 2, the first keeps its
        // result, the second is queued and the third is marked as not run. The old output key is
        // carried along in both cases.
        const isQueued = index < payload.runnableLayerCount;
        state.results[key] = createLayerResult(isQueued ? "queued" : "not-run", outputKey);
      });
    },

    inputMeasured(state, { payload }: PayloadAction<{ revision: number; metrics: TextMetrics }>) {
      if (payload.revision === state.executionRevision) state.inputMetrics = payload.metrics;
    },

    layerStarted(state, { payload }: LayerProgress<{ inputMetrics: TextMetrics }>) {
      const result = getRunningResult(state, payload);
      if (!result) return;
      // Changes the result in place, so the output key of an older run remains while the layer
      // runs.
      result.status = "running";
      result.inputMetrics = payload.inputMetrics;
    },

    layerSucceeded(
      state,
      {
        payload,
      }: LayerProgress<{
        outputKey: string;
        outputMetrics: TextMetrics;
        effect: LayerEffect | null;
        inputMetrics: TextMetrics;
        time: number;
      }>,
    ) {
      if (!getRunningResult(state, payload)) return;
      const { outputKey, outputMetrics, effect, inputMetrics, time } = payload;
      // Replaces the whole result, which clears any earlier error. The status of the pipeline is
      // left to `runCompleted`.
      state.results[payload.layerKey] = {
        ...createLayerResult("success", outputKey),
        outputMetrics,
        effect,
        inputMetrics,
        time,
      };
    },

    /** A disabled layer passes its input on, and with it the input's key. */
    layerSkipped(state, { payload }: LayerProgress<{ outputKey: string; metrics: TextMetrics }>) {
      if (!getRunningResult(state, payload)) return;
      state.results[payload.layerKey] = {
        ...createLayerResult("disabled", payload.outputKey),
        inputMetrics: payload.metrics,
        outputMetrics: payload.metrics,
      };
    },

    layerFailed(state, { payload }: LayerProgress<{ failure: LayerError }>) {
      if (!getRunningResult(state, payload)) return;
      failLayer(state, findLayerIndex(state, payload.layerKey), payload.failure);
    },

    /**
     * Kept outputs cannot be read any more. The first layer that still counts on one fails, so that
     * the next run starts there; a stale layer before it only forgets its output.
     */
    layerDataFailed(state, { payload }: PayloadAction<{ outputKeys: string[]; message: string }>) {
      // Goes by output keys, not by a revision. If a layer and the disabled one behind it share a
      // lost key, the first fails and the second becomes blocked, which drops its key as well.
      for (const [index, { key }] of state.layers.entries()) {
        const result = getResult(state, key);
        if (result.outputKey === null || !payload.outputKeys.includes(result.outputKey)) continue;
        if (result.status === "success" || result.status === "disabled") {
          failLayer(state, index, { type: "text-error", message: payload.message });
          return;
        }
        result.outputKey = null;
      }
    },

    runCompleted(state, { payload }: PayloadAction<{ revision: number; isComplete: boolean }>) {
      // `failLayer` and every invalidation set `executionRevision` to null, which equals no
      // number, so the completion of a failed or overtaken run cannot replace the status they set.
      if (payload.revision !== state.executionRevision) return;
      state.status = payload.isComplete ? "success" : "not-run";
      state.executionRevision = null;
    },

    executionCancelled(state) {
      // Reports that still arrive are dropped from here on. The input revision stays, as nothing
      // that the outputs depend on has changed, and finished layers keep their results.
      state.executionRevision = null;
      if (state.status !== "queued" && state.status !== "running") return;
      state.status = "cancelled";
      for (const [key, { status, outputKey }] of Object.entries(state.results)) {
        if (status === "queued" || status === "running") {
          state.results[key] = createLayerResult("not-run", outputKey);
        }
      }
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(selectedRegexTokenChanged, (state, { payload: { regexSource, tokenId } }) => {
        // A token chosen in another layer, or in another kind of source, must not become the
        // selection of this one.
        if (
          regexSource.kind === "pipeline-layer" &&
          regexSource.layerKey === state.selectedLayerKey
        ) {
          state.selectedRegexTokenId = tokenId;
        }
      })
      .addCase(workspaceLoaded, (_, { payload }) => payload.textPipeline)
      .addCase(workspaceClosed, () => initialTextPipelineState),
});

function findLayerIndex({ layers }: TextPipelineState, layerKey: string | null): number {
  // Gives -1 for null and for unknown keys. Indexing the layers with -1 yields undefined, which
  // callers rely on in their checks for a missing layer.
  return layers.findIndex(({ key }) => key === layerKey);
}

function getResult({ results }: TextPipelineState, layerKey: string): PipelineLayerResult {
  return results[layerKey]!;
}

/** The result that a run may write; none when the run was overtaken or the layer is gone. */
function getRunningResult(
  { executionRevision, results }: TextPipelineState,
  { revision, layerKey }: { revision: number; layerKey: string },
): PipelineLayerResult | undefined {
  return revision === executionRevision ? results[layerKey] : undefined;
}

function selectLayer(state: TextPipelineState, key: string | null): void {
  // Selecting the same layer again keeps the selected token.
  if (state.selectedLayerKey === key) return;
  state.selectedLayerKey = key;
  state.selectedRegexTokenId = null;
}

/** Makes the results from a layer on stale, and overtakes the run in progress. */
function invalidateLayersFrom(state: TextPipelineState, index: number): void {
  // If a run started for revision 4 is in progress, an edit makes this 5 and clears
  // `executionRevision`, so a late report carrying 4 matches nothing.
  state.executionInputRevision += 1;
  state.executionRevision = null;
  state.status = "not-run";
  for (const { key } of state.layers.slice(index)) {
    const { status, outputKey } = getResult(state, key);
    // The output key survives so that the older text can still be found, while metrics, error and
    // effect are cleared. Results already marked as not run keep their identity.
    if (status !== "not-run") state.results[key] = createLayerResult("not-run", outputKey);
  }
}

function failLayer(state: TextPipelineState, index: number, error: LayerError): void {
  const layer = state.layers[index];
  if (!layer) return;
  const { key } = layer;
  // Other errors say nothing about the parses, so they leave the validation untouched. A regex
  // error keeps a substitution error found earlier, whereas a substitution error clears the regex
  // one.
  if (error.type === "regex-error" || error.type === "substitution-error") {
    state.validation[key] = {
      hasParsed: true,
      hasRegexError: error.type === "regex-error",
      hasSubstitutionError:
        error.type === "substitution-error" || Boolean(state.validation[key]?.hasSubstitutionError),
    };
  }
  // The old result is read before the assignment takes effect, so the input metrics survive. The
  // output key becomes null, as it does for the blocked layers below.
  state.results[key] = {
    ...createLayerResult("error"),
    error,
    inputMetrics: getResult(state, key).inputMetrics,
  };
  for (const later of state.layers.slice(index + 1)) {
    state.results[later.key] = createLayerResult("blocked");
  }
  state.status = "error";
  state.executionRevision = null;
}

export const textPipelineReducer = textPipelineSlice.reducer;

export const {
  pipelineLayersReplaced,
  pipelineReset,
  layerSelected,
  layerAdded,
  layerSettingsChanged,
  layerRemoved,
  executionLimitChanged,
  layersReordered,
  layerRenamed,
  layerDisabledChanged,
  layerParsingStarted,
  layerEditsPublished,
  initialInputChanged,
  runRequested,
  runStarted,
  inputMeasured,
  layerStarted,
  layerSucceeded,
  layerSkipped,
  layerFailed,
  layerDataFailed,
  runCompleted,
  executionCancelled,
} = textPipelineSlice.actions;
