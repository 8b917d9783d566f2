import type { PipelineLayer, RegexData } from "@sievelab/schemas";
import { normalizeRegexConfig } from "../../engines/index.ts";
import { type LeftFlavors, takeToFlavor } from "../active-regex/left-flavors.ts";
import { isSameRegex } from "../active-regex/regex-source.ts";
import type { RegexParseSummary } from "../regex-editor/regex-parse-summary.ts";
import {
  type LayerOperation,
  layerOperationDefaults,
  type RegexLayer,
  type RegexLayerTemplate,
} from "./pipeline-layers.ts";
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
 * Gives the layer with another operation of its type and that operation's default settings, or null
 * when there is no such operation or the layer has it already.
 */
export function withOperation(
  layer: PipelineLayer,
  operation: LayerOperation,
): PipelineLayer | null {
  if (layer.operation === operation) return null;
  if (layer.type === "regex") {
    const template = layerOperationDefaults.regex.find((found) => found.operation === operation);
    return template ? withRegexTemplate(layer, template) : null;
  }
  const template = layerOperationDefaults.text.find((found) => found.operation === operation);
  return template ? { ...layer, ...template } : null;
}

/** A replacement text survives the switch between the operations that have one. */
function withRegexTemplate(layer: RegexLayer, template: RegexLayerTemplate): RegexLayer {
  const { key, name, disabled, regex, flags, delimiter, flavor } = layer;
  const common = { key, name, disabled, regex, flags, delimiter, flavor };
  if (template.operation === "filter-lines" || layer.operation === "filter-lines") {
    return { ...common, ...template };
  }
  return { ...common, ...template, substitution: layer.substitution };
}

/** Writes the pattern fields of an edit; tells whether the layer means another pattern now. */
export function writePattern(
  layer: RegexLayer,
  edits: Partial<RegexData>,
  left: LeftFlavors,
): boolean {
  const { flavor = layer.flavor, regex = layer.regex } = edits;
  const present = flavor === layer.flavor ? layer : takeToFlavor(layer, flavor, left);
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
