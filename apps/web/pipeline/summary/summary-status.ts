/*
 * Picks the label and the icon for the pipeline as a whole. The run status decides through a
 * table, except that before a run the issues of the layers come first.
 */
import { type TextKey, t } from "@sievelab/translations";
import type { RunStatus } from "../../frame/index.ts";
import type { PipelineRunSummary, PipelineStatus } from "../../store/pipeline/index.ts";

/**
 * "queued" and "running" read the same, so the label does not change when a queued run starts.
 */
const statusTexts: Record<PipelineStatus, [label: TextKey, status: RunStatus]> = {
  "not-run": ["Ready to run", "idle"],
  queued: ["Running pipeline", "running"],
  running: ["Running pipeline", "running"],
  success: ["Pipeline completed", "success"],
  error: ["Pipeline stopped", "error"],
  cancelled: ["Pipeline cancelled", "idle"],
};

/** Says in a few words how the whole pipeline stands. */
export function getPipelineSummaryStatus(
  { status, layerIssues }: Pick<PipelineRunSummary, "status" | "layerIssues">,
  formatNumber: (value: number) => string,
): { label: string; status: RunStatus } {
  const { length } = layerIssues;
  // With a "missing-regex" and a "regex-error" the label counts 2 layers and the icon is "error";
  // with two of "missing-regex" it is "negative".
  if (status === "not-run" && length > 0) {
    return {
      label:
        length === 1
          ? t("1 layer needs attention")
          : t("{1} layers need attention", formatNumber(length)),
      // A pattern that is still to be written is no mistake.
      status: layerIssues.every((issue) => issue === "missing-regex") ? "negative" : "error",
    };
  }
  const [label, icon] = statusTexts[status];
  return { label: t(label), status: icon };
}
