/*
 * Draws a table of what went into and came out of each layer, below a first row for the pipeline's
 * own input. The rows are built from the pipeline that is passed in, while the selection is read
 * from the store, where a click on a row also puts it. A row that becomes the selected one scrolls
 * itself into view.
 */
import { t } from "@sievelab/translations";
import { LogIn } from "lucide-react";
import { type ReactNode, useEffect, useRef } from "react";
import { RunStatusIcon } from "../../frame/index.ts";
import { useDurationFormatter, useNumberFormat } from "../../page/index.ts";
import { useAppDispatch, useAppSelector } from "../../store/index.ts";
import {
  getLayerDisplayStatus,
  getLayerOperationLabel,
  layerSelected,
  type TextMetrics,
  type TextPipelineState,
} from "../../store/pipeline/index.ts";
import { Tooltip } from "../../ui/index.ts";
import styles from "./execution-trace-table.module.css";
import { describeLayerStatus, formatLayerEffect } from "./layer-labels.ts";

const NOTHING = "—";

/**
 * A row ready for display: time and effect are already text, but the counts stay numbers until
 * their cell formats them.
 */
interface TraceRow {
  /** Null for the pipeline's input. */
  layerKey: string | null;
  icon: ReactNode;
  name: string;
  statusLabel?: string;
  type?: string;
  input: TextMetrics | null;
  /**
   * The line count is null for an input that has not been measured yet; its length in characters
   * is known without that.
   */
  output: { lines: number | null; characters: number } | null;
  time: string;
  effect: string;
}

/** What went through each layer; a press on a row selects its layer. */
export function ExecutionTraceTable({ pipeline }: { pipeline: TextPipelineState }) {
  const { initialInput, inputMetrics, layers, results, validation } = pipeline;
  const format = useNumberFormat();
  const formatDuration = useDurationFormatter();
  const rows: TraceRow[] = [
    {
      layerKey: null,
      icon: <RunStatusIcon status="idle" icon={LogIn} />,
      name: t("Input"),
      input: null,
      output: inputMetrics ?? { lines: null, characters: initialInput.length },
      time: NOTHING,
      effect: NOTHING,
    },
    ...layers.map((layer, index): TraceRow => {
      const { key } = layer;
      // Relies on the store holding a result for each layer key, also for a layer that has not
      // run; without one the status check below would throw.
      const result = results[key]!;
      const type = getLayerOperationLabel(layer.operation);
      // Only a success has a time and an effect to show; with any other status both cells get the
      // dash.
      const hasRun = result.status === "success";
      return {
        layerKey: key,
        icon: <RunStatusIcon status={getLayerDisplayStatus(layer, result, validation[key])} />,
        name: `${format(index + 1)}. ${layer.name ?? type}`,
        statusLabel: describeLayerStatus(layer, result, validation[key]),
        type,
        input: result.inputMetrics,
        output: result.outputMetrics,
        time: hasRun ? formatDuration(result.time) : NOTHING,
        effect: formatLayerEffect(hasRun ? result.effect : null, format),
      };
    }),
  ];
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls
    <section className={styles.scroller} aria-label={t("Execution trace")} tabIndex={0}>
      <table aria-label={t("Execution trace")} className={styles.trace}>
        <thead>
          <tr>
            {[
              t("Layer"),
              t("Type"),
              t("Lines in → out"),
              t("Characters in → out"),
              t("Time"),
              t("Effect"),
            ].map((title) => (
              <th key={title} scope="col">
                {title}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row) => (
            <Row key={row.layerKey} row={row} />
          ))}
        </tbody>
      </table>
    </section>
  );
}

function Row({ row }: { row: TraceRow }) {
  const { layerKey, icon, name, statusLabel, type, input, output, time, effect } = row;
  const dispatch = useAppDispatch();
  // The input row has a null key, so it counts as selected when no layer is.
  const isSelected = useAppSelector(
    ({ textPipeline }) => textPipeline.selectedLayerKey === layerKey,
  );
  const element = useRef<HTMLTableRowElement>(null);
  // Runs on mount as well, so a table that opens with its selected row out of sight scrolls to it.
  // With "nearest" a row that is already in full view does not move.
  useEffect(() => {
    if (isSelected) element.current!.scrollIntoView({ block: "nearest" });
  }, [isSelected]);
  return (
    <tr
      ref={element}
      aria-current={isSelected ? "step" : undefined}
      onClick={() => dispatch(layerSelected(layerKey))}
    >
      <Tooltip multiline text={statusLabel} disabled={statusLabel === undefined}>
        <th scope="row" aria-description={statusLabel}>
          {icon} {name}
        </th>
      </Tooltip>
      <td>{type}</td>
      <CountCell before={input?.lines} after={output?.lines} />
      <CountCell before={input?.characters} after={output?.characters} />
      <td>{time}</td>
      <td>{effect}</td>
    </tr>
  );
}

function CountCell({ before, after }: { before?: number | null; after?: number | null }) {
  const formatNumber = useNumberFormat();
  // The default turns undefined into null, so a missing side and an unknown count both become a
  // dash, while 0 is formatted as a number. The input row, with no input and 12 lines of output,
  // reads "— → 12".
  const format = (count: number | null = null) => (count === null ? NOTHING : formatNumber(count));
  return (
    <td>
      <span>{format(before)} →</span> {format(after)}
    </td>
  );
}
