export { PipelineSummarySection, TextPipeline } from "./lazy-panels.tsx";
export { LayerRunner } from "./running/layer-runner.ts";
export { unpackText } from "./texts/pipeline-text.ts";
