/*
 * Compresses pipeline texts in a worker, and transfers the resulting buffer back instead of
 * copying it.
 */
import { serveRuns } from "@sievelab/worker-client";
import type { PipelineTextBytes } from "../../store/pipeline/index.ts";
import { compressText } from "./pipeline-text.ts";

serveRuns(async (text: PipelineTextBytes) => {
  const payload = await compressText(text);
  return { payload, transfer: [payload.bytes.buffer] };
});
