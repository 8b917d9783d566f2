/*
 * Turns the state of a layer, and the effect of its run, into short translated texts. For the
 * state the first match wins: disabled, then an error, then a status other than "not-run", then an
 * issue from validation, and last whether an older output is left. The number format is passed in,
 * so the functions work outside React too.
 */
import type { PipelineLayer } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import { getEngineErrorMessage } from "../../engines/index.ts";
import {
  getLayerIssue,
  type LayerEffect,
  type LayerError,
  type LayerIssue,
  type LayerValidation,
  type PipelineLayerResult,
} from "../../store/pipeline/index.ts";

const issueLabels: Record<LayerIssue, TextKey> = {
  "missing-regex": "Missing regular expression",
  "regex-error": "Error in regular expression",
  "substitution-error": "Error in substitution",
  "regex-and-substitution-error": "Errors in regular expression and substitution",
};

const statusLabels: Record<PipelineLayerResult["status"], TextKey> = {
  "not-run": "Not run",
  queued: "Queued",
  running: "Running",
  error: "Error",
  blocked: "Blocked",
  disabled: "Disabled",
  success: "Success",
};

function getErrorLabel(error: LayerError): string {
  // A text error brings its own message and an engine error is worded by the engines. The types
  // that are left are also names of layer issues, so both share one table of labels.
  if (error.type === "text-error") return error.message;
  if (error.type === "engine-error") return getEngineErrorMessage(error.error);
  return t(issueLabels[error.type]);
}

/** Says how a layer stands, and what is amiss with it. */
export function describeLayerStatus(
  layer: PipelineLayer,
  { status, error, outputKey }: PipelineLayerResult,
  validation: LayerValidation | undefined,
): string {
  if (layer.disabled) return t("Disabled");
  if (error) return getErrorLabel(error);
  if (status !== "not-run") return t(statusLabels[status]);
  const issue = getLayerIssue(layer, validation);
  if (issue) return t(issueLabels[issue]);
  // An output key on a layer that counts as not run belongs to an earlier run, hence "Out of
  // date".
  return outputKey === null ? t("Not run") : t("Out of date");
}

/**
 * "filtered" is left out because its text takes two counts and has no singular.
 */
const effectTexts: Record<
  Exclude<LayerEffect["type"], "filtered">,
  [singular: TextKey, plural: TextKey]
> = {
  replacements: ["{1} replacement", "{1} replacements"],
  extractions: ["{1} match extracted", "{1} matches extracted"],
  duplicates: ["{1} duplicate removed", "{1} duplicates removed"],
  removed: ["{1} line removed", "{1} lines removed"],
  trimmed: ["{1} line changed", "{1} lines changed"],
  reordered: ["{1} line reordered", "{1} lines reordered"],
};

/** Says in a few words what a layer did. */
export function formatLayerEffect(
  effect: LayerEffect | null,
  formatNumber: (value: number) => string,
): string {
  if (!effect) return "—";
  if (effect.type === "filtered") {
    return t("{1} kept / {2} removed", formatNumber(effect.kept), formatNumber(effect.removed));
  }
  const [singular, plural] = effectTexts[effect.type];
  // Exactly 1 takes the singular; 0 gives "0 replacements".
  return t(effect.count === 1 ? singular : plural, formatNumber(effect.count));
}
