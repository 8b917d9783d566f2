/*
 * Builds the view of a trace for each request and lists its column buffers for transfer, so that
 * they are moved instead of copied.
 */
import { serveRuns } from "@sievelab/worker-client";
import { type DebugTrace, getColumnBuffers } from "../../../engines/index.ts";
import { buildTraceView } from "./trace-view.ts";

export interface TraceViewRequest {
  trace: DebugTrace;
  regex: string;
  flags: string;
  delimiter: string;
}

serveRuns(({ trace, regex, flags, delimiter }: TraceViewRequest) => {
  const view = buildTraceView(trace, regex, flags, delimiter);
  return { payload: view, transfer: getColumnBuffers(view, view.blocks) };
});
