import { useEffect, useRef, useState } from "react";
import { useAppSelector } from "../../store/index.ts";
import { selectPipelineSummary, type TextPipelineState } from "../../store/pipeline/index.ts";

/** In milliseconds. What is over sooner would only flicker. */
const HOLD = 100;

/** The pipeline to show: during a run that has just begun it is what the last one left. */
export function useCalmPipeline(): TextPipelineState {
  const pipeline = useAppSelector(({ textPipeline }) => textPipeline);
  const routeLoadId = useAppSelector(({ regexEditor }) => regexEditor.routeLoadId);
  const runsByItself = useAppSelector(({ settings }) => settings.autoRunTextPipeline);
  const hasIssues = useAppSelector((state) => selectPipelineSummary(state).layerIssues.length > 0);

  const { status, layers } = pipeline;
  // After an edit the next run is only a moment away.
  const isAboutToRun = status === "not-run" && runsByItself && layers.length > 0;
  const isBusy = status === "queued" || status === "running" || isAboutToRun;

  const [shown, setShown] = useState({ pipeline, routeLoadId });
  const isHeld = isBusy && !hasIssues && shown.routeLoadId === routeLoadId;
  if (!isHeld && shown.pipeline !== pipeline) setShown({ pipeline, routeLoadId });

  const heldSince = useRef<number | null>(null);
  useEffect(() => {
    if (!isHeld) {
      heldSince.current = null;
      return;
    }
    heldSince.current ??= performance.now();
    const rest = heldSince.current + HOLD - performance.now();
    const timer = setTimeout(() => setShown({ pipeline, routeLoadId }), rest);
    return () => clearTimeout(timer);
  }, [isHeld, pipeline, routeLoadId]);

  return isHeld ? shown.pipeline : pipeline;
}
