/*
 * Unpacks a compressed pipeline text in a worker, answering each run with the string.
 */
import { serveRuns } from "@sievelab/worker-client";
import type { PipelineTextBytes } from "../../store/pipeline/index.ts";
import { unpackText } from "./pipeline-text.ts";

serveRuns(async (text: PipelineTextBytes) => ({ payload: await unpackText(text) }));
