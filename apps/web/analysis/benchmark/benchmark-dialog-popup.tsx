/*
 * Shows a benchmark from warmup to outcome in a fullscreen dialog. The hook useBenchmark owns the
 * run and its state; the popup only picks a view for the status and hands runAgain back through a
 * button. Results and failures both offer that button, while a run in progress offers to cancel
 * instead.
 */
import { Dialog } from "@base-ui/react/dialog";
import { type TextKey, t } from "@sievelab/translations";
import { RotateCcw } from "lucide-react";
import { useDesktopLoading } from "../../bridge/index.ts";
import { useNumberFormat } from "../../page/index.ts";
import { Button, CircularProgress, EmptyState, FullscreenDialogLayout } from "../../ui/index.ts";
import styles from "./benchmark.module.css";
import { BenchmarkResultsView } from "./benchmark-results-view.tsx";
import type { BenchmarkFailure, BenchmarkProgress } from "./run-benchmark.ts";
import { type BenchmarkState, useBenchmark } from "./use-benchmark.ts";

interface BenchmarkDialogPopupProps {
  /** The position of the unit test to run; null for the workspace's own test strings. */
  testId: number | null;
  /** In milliseconds. */
  warmupDuration?: number;
}

/**
 * Keyed by the failure type, so a new kind of failure does not compile until it has a message.
 */
const failureMessages: Record<BenchmarkFailure, TextKey> = {
  "no-input": "Enable a test string to run the benchmark.",
  timeout: "The benchmark stopped because an execution exceeded the maximum execution time.",
  "fatal-error": "The benchmark stopped because the regex engine could not be initialized.",
  "engine-error":
    "Your pattern could not be benchmarked as it caused an error during the matching process.",
};

/** What a screen reader tells of; a failure tells of itself. */
const stageTexts: Partial<Record<BenchmarkState["status"], TextKey>> = {
  "warming-up": "Warming up...",
  running: "Benchmarking...",
  completed: "Benchmark results",
};

/** Measures as soon as it opens, then shows what came of it. */
export function BenchmarkDialogPopup({ testId, warmupDuration = 1000 }: BenchmarkDialogPopupProps) {
  const { state, isRunning, runAgain } = useBenchmark(testId, warmupDuration);
  useDesktopLoading(isRunning);
  // Made once for both outcomes, so that a failed run can be repeated in the same way as a
  // completed one.
  const runAgainButton = <Button text={t("Run again")} icon={RotateCcw} onClick={runAgain} />;
  // Undefined after a failure. The status paragraph is still rendered then, only empty: a live
  // region is announced most reliably when it is already there before its text changes.
  const stage = stageTexts[state.status];
  // Positions count from 0 and titles from 1, so position 0 becomes "Benchmark Test 1". The
  // comparison with null matters, as 0 is a valid position but falsy.
  return (
    <FullscreenDialogLayout
      title={testId === null ? t("Benchmark Regex") : t("Benchmark Test {1}", testId + 1)}
    >
      <p role="status" className={styles.stage}>
        {stage && t(stage)}
      </p>
      {state.status === "completed" ? (
        <BenchmarkResultsView statistics={state.statistics} runAgainButton={runAgainButton} />
      ) : state.status === "failed" ? (
        <EmptyState isError actions={runAgainButton} className={styles.message}>
          {t(failureMessages[state.failure])}
        </EmptyState>
      ) : (
        <BenchmarkProgressView progress={state.status === "running" ? state.progress : null} />
      )}
    </FullscreenDialogLayout>
  );
}

/** Null while the engine warms up. */
function BenchmarkProgressView({ progress }: { progress: BenchmarkProgress | null }) {
  // Progress runs as a fraction and is shown in percent: 0.25 becomes 25. Null is passed on as
  // null, not as 0, so that warming up differs from a run that has just begun. The cancel button
  // is a Dialog.Close, which has to be rendered within a Dialog.Root.
  const formatNumber = useNumberFormat();
  return (
    <div className={styles.message}>
      <CircularProgress
        size="large"
        aria-label={t("Benchmark progress")}
        value={progress && 100 * progress.progress}
      />
      <strong>{progress ? t("Benchmarking...") : t("Warming up...")}</strong>
      <span>
        {progress
          ? t(
              progress.samples === 1
                ? "{1} measured sample collected"
                : "{1} measured samples collected",
              formatNumber(progress.samples),
            )
          : t("Preparing the benchmark; results will appear shortly.")}
      </span>
      <Dialog.Close
        render={<Button variant="text" color="danger" text={t("Cancel benchmark")} />}
      />
    </div>
  );
}
