import { LazyPanel } from "../ui/index.ts";

const loadPage = async () => (await import("./text-pipeline-page.tsx")).TextPipelinePage;
const loadSummary = async () => (await import("./summary/pipeline-summary.tsx")).PipelineSummary;

/** The page of the text pipeline, which runs while it is in view. */
export function TextPipeline() {
  return <LazyPanel load={loadPage} componentProps={{}} />;
}

/** What each layer did, for the details panel. */
export function PipelineSummarySection() {
  return <LazyPanel load={loadSummary} componentProps={{}} />;
}
