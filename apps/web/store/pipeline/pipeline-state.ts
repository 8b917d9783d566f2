import type { PipelineLayer, RegexData } from "@sievelab/schemas";
import { normalizeRegexConfig } from "../../engines/index.ts";
import { createRandomKey, type WithoutKey } from "../../page/index.ts";
import type { TokenId } from "../active-regex/regex-source.ts";
import type { LayerEffect, LayerError, TextMetrics } from "./pipeline-layers.ts";

/** A text pipeline: its input, its layers and how far they have run. */
export interface TextPipelineState {
  initialInput: string;
  /** Null until a run has measured the present input. */
  inputMetrics: TextMetrics | null;
  layers: PipelineLayer[];
  /** Null selects the pipeline's input. */
  selectedLayerKey: string | null;
  selectedRegexTokenId: TokenId | null;
  /** Rises with every change that can change what a layer gives. */
  executionInputRevision: number;
  /**
   * The `executionInputRevision` that a run was started for; null when none is in progress. What an
   * overtaken run still reports carries another number and is dropped.
   */
  executionRevision: number | null;
  status: PipelineStatus;
  /** By layer key, one for every layer. */
  results: Record<string, PipelineLayerResult>;
  /** By layer key, for regex layers that were edited or failed. */
  validation: Record<string, LayerValidation>;
  /** By layer key: what `getWritten` gave when the layer's flavour was last changed. */
  written: Record<string, RegexData>;
  /** By layer key: the layer as it was under the operations that it had, the latest first. */
  former: Record<string, PipelineLayer[]>;
}

export type PipelineStatus = "not-run" | "queued" | "running" | "success" | "error" | "cancelled";

export type PipelineLayerStatus =
  | "not-run"
  | "queued"
  | "running"
  | "success"
  | "disabled"
  | "error"
  /** A layer before it failed. */
  | "blocked";

/** What is known of the last run of a layer. */
export interface PipelineLayerResult {
  status: PipelineLayerStatus;
  /** Names the output's text, which is kept outside the store; that of an older run while stale. */
  outputKey: string | null;
  error: LayerError | null;
  effect: LayerEffect | null;
  inputMetrics: TextMetrics | null;
  outputMetrics: TextMetrics | null;
  /** In milliseconds. */
  time: number;
}

/** What the parses of a layer's pattern and replacement text have found. */
export interface LayerValidation {
  /** The present pattern has been parsed. */
  hasParsed: boolean;
  hasRegexError: boolean;
  hasSubstitutionError: boolean;
}

export const initialTextPipelineState: TextPipelineState = {
  initialInput: "",
  inputMetrics: null,
  layers: [],
  selectedLayerKey: null,
  selectedRegexTokenId: null,
  executionInputRevision: 0,
  executionRevision: null,
  status: "not-run",
  results: {},
  validation: {},
  written: {},
  former: {},
};

/** A pipeline as a saved workspace (layers without keys) or a draft (with keys) holds it. */
interface StoredPipeline {
  initialInput: string;
  layers: (WithoutKey<PipelineLayer> & { key?: string })[];
  selectedLayerKey?: string | null;
}

/** The state of a pipeline that is being loaded; nothing of it has run. */
export function createTextPipelineState(
  { initialInput, layers: stored, selectedLayerKey }: StoredPipeline,
  fallbackFlavor?: string,
): TextPipelineState {
  const layers = stored.map((layer): PipelineLayer => {
    const keyed = { ...layer, key: layer.key ?? createRandomKey() };
    return keyed.type === "regex"
      ? { ...keyed, ...normalizeRegexConfig(keyed, { fallbackFlavor }) }
      : keyed;
  });
  return {
    ...initialTextPipelineState,
    initialInput,
    layers,
    selectedLayerKey: layers.find(({ key }) => key === selectedLayerKey)?.key ?? null,
    results: createLayerResults(layers),
  };
}

/** A result that says no more than its status. */
export function createLayerResult(
  status: PipelineLayerStatus = "not-run",
  outputKey: string | null = null,
): PipelineLayerResult {
  return {
    status,
    outputKey,
    error: null,
    effect: null,
    inputMetrics: null,
    outputMetrics: null,
    time: 0,
  };
}

/** The results of layers of which none has run. */
export function createLayerResults(
  layers: readonly PipelineLayer[],
): Record<string, PipelineLayerResult> {
  return Object.fromEntries(layers.map(({ key }) => [key, createLayerResult()]));
}
