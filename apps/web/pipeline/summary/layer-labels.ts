import type { PipelineLayer } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import { getEngineErrorMessage } from "../../engines/index.ts";
import {
  getLayerIssue,
  type LayerError,
  type LayerIssue,
  type LayerValidation,
  type PipelineLayerResult,
} from "../../store/index.ts";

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
  return outputKey === null ? t("Not run") : t("Out of date");
}
