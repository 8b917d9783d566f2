import type { PipelineLayer, RegexData } from "@sievelab/schemas";
import { normalizeRegexConfig } from "../../engines/index.ts";
import { isSameRegex } from "../active-regex/regex-source.ts";
import { readInFlavor } from "../active-regex/written-pattern.ts";
import type { RegexParseSummary } from "../regex-editor/regex-parse-summary.ts";
import { type LayerOperation, layerOperationDefaults, type RegexLayer } from "./pipeline-layers.ts";
import type { LayerValidation } from "./pipeline-state.ts";

/** Whether a replacement text has an error, and against which pattern it was parsed. */
interface SubstitutionValidation {
  regex: RegexParseSummary;
  hasError: boolean;
}

/** What was typed into a regex layer, with the parses that have finished meanwhile. */
export interface RegexLayerEdits extends Partial<RegexData> {
  substitution?: string;
  regexResult?: RegexParseSummary;
  /** Null when the last parse belongs to an older pattern. */
  substitutionValidation?: SubstitutionValidation | null;
}

/**
 * Gives the layer with another operation of its type, or null when there is no such operation or the
 * layer has it already. Settings and replacement text are those that the layer had last, as `former` tells
 * with the latest first, or else the operation's defaults.
 */
export function withOperation(
  layer: PipelineLayer,
  operation: LayerOperation,
  former: readonly PipelineLayer[],
): PipelineLayer | null {
  const { text, regex: withPattern } = layerOperationDefaults;
  const template = [...former, ...text, ...withPattern].find(
    (each) => each.operation === operation,
  );
  if (!template || layer.operation === operation) return null;
  const { key, name, disabled } = layer;
  if (layer.type === "text" && template.type === "text") {
    return { ...template, key, name, disabled };
  }
  if (layer.type === "text" || template.type === "text") return null;
  const { regex, flags, delimiter, flavor } = layer;
  const changed = { ...template, key, name, disabled, regex, flags, delimiter, flavor };
  if (changed.operation === "filter-lines") return changed;
  // The operations that have a replacement text share it.
  const [substitution = ""] = [layer, ...former].flatMap((each) =>
    "substitution" in each ? each.substitution : [],
  );
  return { ...changed, substitution };
}

/** Writes the pattern fields of an edit; tells whether the layer means another pattern now. */
export function writePattern(
  layer: RegexLayer,
  edits: Partial<RegexData>,
  written: RegexData,
): boolean {
  const { flavor = layer.flavor, regex = layer.regex } = edits;
  const present = flavor === layer.flavor ? layer : readInFlavor(written, flavor);
  const next = {
    regex,
    ...normalizeRegexConfig({
      flavor,
      flags: edits.flags ?? present.flags,
      delimiter: edits.delimiter ?? present.delimiter,
    }),
  };
  if (isSameRegex(next, layer)) return false;
  Object.assign(layer, next);
  return true;
}

/** Writes the replacement text of an edit; tells whether it is another one now. */
export function writeSubstitution(layer: RegexLayer, substitution: string | undefined): boolean {
  if (layer.operation === "filter-lines" || substitution === undefined) return false;
  if (layer.substitution === substitution) return false;
  layer.substitution = substitution;
  return true;
}

/** Takes in the parses of an edit; those of an older pattern say nothing about the present one. */
export function writeValidation(
  validation: LayerValidation,
  layer: RegexLayer,
  { regexResult, substitutionValidation }: RegexLayerEdits,
): void {
  if (regexResult && isSameRegex(regexResult, layer)) {
    validation.hasParsed = true;
    validation.hasRegexError = regexResult.patternError;
  }
  if (layer.operation !== "filter-lines" && substitutionValidation !== undefined) {
    const regex = substitutionValidation?.hasError ? substitutionValidation.regex : null;
    validation.hasSubstitutionError = regex !== null && isSameRegex(regex, layer);
  }
}
