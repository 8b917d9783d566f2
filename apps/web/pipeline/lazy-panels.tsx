import { createLazyPanel } from "../ui/index.ts";

/** The page of the text pipeline, which runs while it is in view. */
export const TextPipeline = createLazyPanel(
  async () => (await import("./text-pipeline-page.tsx")).TextPipelinePage,
);

/** What each layer did, for the details panel. */
export const PipelineSummarySection = createLazyPanel(
  async () => (await import("./summary/pipeline-summary.tsx")).PipelineSummary,
);
