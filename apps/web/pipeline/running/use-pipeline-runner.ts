/*
 * Ties a pipeline runner to the life of a component: an effect builds it for the store, and
 * disposes of it on unmount or when the store changes. The returned callbacks and the two
 * shortcuts reach it through a ref, so they act on whichever runner the effect made last. Whether
 * a run is under way is read from the store, not from the runner.
 */
import { t } from "@sievelab/translations";
import { useEffect, useRef } from "react";
import { shortcuts, useShortcuts } from "../../shortcuts/index.ts";
import { useAppSelector, useAppStore } from "../../store/index.ts";
import { LayerRunner } from "./layer-runner.ts";
import { PipelineRunner } from "./pipeline-runner.ts";

/** Lets the pipeline of the page run while the component is shown, and gives the way to steer it. */
export function usePipelineRunner(): {
  isRunning: boolean;
  runPipeline: () => void;
  cancelPipeline: () => void;
} {
  const store = useAppStore();
  const runner = useRef<PipelineRunner>(null);
  useEffect(() => {
    const started = new PipelineRunner(store, new LayerRunner());
    runner.current = started;
    return () => started.dispose();
  }, [store]);

  // Until the effect has run the ref is null, and a call does nothing.
  const runPipeline = () => runner.current?.run();
  const cancelPipeline = () => runner.current?.cancel();
  useShortcuts(
    () => [
      {
        shortcut: shortcuts.runTextPipeline,
        group: "pipeline",
        description: t("Run or restart pipeline"),
        handler: runPipeline,
      },
      {
        shortcut: shortcuts.escape,
        group: "pipeline",
        description: t("Cancel pipeline"),
        handler: cancelPipeline,
      },
    ],
    [],
  );

  const status = useAppSelector(({ textPipeline }) => textPipeline.status);
  return { isRunning: status === "queued" || status === "running", runPipeline, cancelPipeline };
}
