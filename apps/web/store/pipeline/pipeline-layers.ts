import type { PipelineLayer } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import type { EngineErrorValue } from "@sievelab/worker-client";
import type { PipelineText } from "./pipeline-outputs.ts";

export type TextLayer = Extract<PipelineLayer, { type: "text" }>;
export type RegexLayer = Extract<PipelineLayer, { type: "regex" }>;
/** What a layer does, by the name that workspaces store. */
export type LayerOperation = PipelineLayer["operation"];

type OperationFields<Layer> = Layer extends unknown
  ? Pick<Layer, Extract<keyof Layer, "type" | "operation" | "settings" | "substitution">>
  : never;

/** What an operation brings into a layer: its settings, and a replacement text where it has one. */
export type TextLayerTemplate = OperationFields<TextLayer>;
export type RegexLayerTemplate = OperationFields<RegexLayer>;

/** A record, so that no operation is forgotten. */
type Templates<Template extends { operation: string }> = {
  readonly [Each in Template as Each["operation"]]: Each;
};

const textTemplates: Templates<TextLayerTemplate> = {
  "trim-lines": { type: "text", operation: "trim-lines", settings: {} },
  "unique-lines": { type: "text", operation: "unique-lines", settings: {} },
  "remove-empty-lines": { type: "text", operation: "remove-empty-lines", settings: {} },
  "sort-lines": { type: "text", operation: "sort-lines", settings: { direction: "ascending" } },
  "case-transform": { type: "text", operation: "case-transform", settings: { case: "uppercase" } },
  "limit-lines": { type: "text", operation: "limit-lines", settings: { from: "first", count: 10 } },
  "normalize-unicode": { type: "text", operation: "normalize-unicode", settings: { form: "NFC" } },
};

const regexTemplates: Templates<RegexLayerTemplate> = {
  replace: { type: "regex", operation: "replace", settings: {}, substitution: "" },
  extract: { type: "regex", operation: "extract", settings: {}, substitution: "" },
  "filter-lines": { type: "regex", operation: "filter-lines", settings: { mode: "keep" } },
};

/** Every operation with its default settings, in the order in which menus list them. */
export const layerOperationDefaults: {
  readonly text: readonly TextLayerTemplate[];
  readonly regex: readonly RegexLayerTemplate[];
} = { text: Object.values(textTemplates), regex: Object.values(regexTemplates) };

/** The size of a text. */
export interface TextMetrics {
  /** Line breaks, plus one when text follows the last of them; 0 for the empty text. */
  lines: number;
  /** In UTF-16 code units. */
  characters: number;
}

/** What a run of a layer did to its input. */
export type LayerEffect =
  | {
      type: "replacements" | "extractions" | "duplicates" | "removed" | "trimmed" | "reordered";
      count: number;
    }
  | { type: "filtered"; kept: number; removed: number };

/** Why a layer failed. */
export type LayerError =
  | { type: "regex-error" | "substitution-error" }
  | { type: "engine-error"; error: EngineErrorValue }
  /** Shown as it stands. */
  | { type: "text-error"; message: string };

/** The outcome of running one layer. */
export type LayerRunResult =
  | {
      status: "success";
      data: {
        output: PipelineText;
        effect: LayerEffect | null;
        /** Of the output. */
        metrics: TextMetrics;
        /** In milliseconds, without the start of the engine. */
        time: number;
      };
    }
  | { status: "error"; error: LayerError }
  | { status: "aborted" };

const operationLabels: Record<LayerOperation, TextKey> = {
  "trim-lines": "Trim lines",
  "unique-lines": "Unique lines",
  "remove-empty-lines": "Remove empty lines",
  "sort-lines": "Sort lines",
  "case-transform": "Case transform",
  "limit-lines": "Limit lines",
  "normalize-unicode": "Normalize Unicode",
  replace: "Substitution",
  extract: "Extract",
  "filter-lines": "Filter lines",
};

/** The name of an operation, and of every layer without a name of its own. */
export function getLayerOperationLabel(operation: LayerOperation): string {
  return t(operationLabels[operation]);
}
