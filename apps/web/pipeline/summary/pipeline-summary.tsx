/*
 * Shows how the pipeline as a whole stands, with an icon or a progress circle beside a label, and
 * below it the trace of the layers. Status, facts and table all come from the same held pipeline,
 * so they change together and a short run does not make them flicker. Without layers a hint with
 * the menu for adding one takes the place of it all.
 */
import { t } from "@sievelab/translations";
import { RunStatusIcon } from "../../frame/index.ts";
import { useDurationFormatter, useNumberFormat } from "../../page/index.ts";
import { useAppSelector } from "../../store/index.ts";
import { selectPipelineProgress, selectPipelineSummary } from "../../store/pipeline/index.ts";
import { CircularProgress, EmptyState, TranslatedText } from "../../ui/index.ts";
import { AddLayerMenu } from "../layers/add-layer-menu.tsx";
import { ExecutionTraceTable } from "./execution-trace-table.tsx";
import styles from "./pipeline-summary.module.css";
import { getPipelineSummaryStatus } from "./summary-status.ts";
import { useCalmPipeline } from "./use-calm-pipeline.ts";

/** Says how the last run went, or how far the present one is, and what each layer did. */
export function PipelineSummary() {
  // Read from the live state, not from the held pipeline, so the hint comes and goes at once with
  // the layers.
  const isEmpty = useAppSelector(({ textPipeline }) => textPipeline.layers.length === 0);
  const pipeline = useCalmPipeline();
  const format = useNumberFormat();
  const formatDuration = useDurationFormatter();
  // Stays below the hooks: React needs the same hooks in the same order at each render.
  if (isEmpty) {
    return (
      <EmptyState>
        <TranslatedText
          className={styles.hint}
          text="Select {1} to add a pipeline layer."
          ph1={<AddLayerMenu />}
        />
      </EmptyState>
    );
  }

  // The selectors get the held pipeline in place of the store's, so the numbers match the table
  // below.
  const progress = selectPipelineProgress({ textPipeline: pipeline });
  const summary = selectPipelineSummary({ textPipeline: pipeline });
  const { completedLayers, layerCount, totalTime } = summary;
  const { label, status } = getPipelineSummaryStatus(summary, format);
  return (
    <div className={styles.summary}>
      <div className={styles.status}>
        {progress === null ? (
          <RunStatusIcon status={status} />
        ) : (
          <CircularProgress value={progress} aria-label={t("Pipeline progress")} />
        )}
        <strong role="status">{label}</strong>
        {completedLayers > 0 && (
          <span className={styles.facts}>
            {formatDuration(totalTime)} ·{" "}
            {t(layerCount === 1 ? "{1} layer" : "{1} layers", format(layerCount))}
          </span>
        )}
        {summary.status === "cancelled" && (
          <p className={styles.detail}>
            {t("Completed {1} of {2} layers", format(completedLayers), format(layerCount))}
          </p>
        )}
      </div>
      <ExecutionTraceTable pipeline={pipeline} />
    </div>
  );
}
