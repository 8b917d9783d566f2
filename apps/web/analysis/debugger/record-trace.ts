import { WorkerClient, type WorkerRunOutcome } from "@sievelab/worker-client";
import { createMatchRunner, type DebugTrace } from "../../engines/index.ts";
import type { TraceView } from "./trace/trace-view.ts";
import type { TraceViewRequest } from "./trace/trace-view-worker.ts";

/** What PCRE2 is watched at. */
export interface DebuggerRequest {
  regex: string;
  flags: string;
  delimiter: string;
  testString: string;
}

export interface RecordedTrace {
  trace: DebugTrace;
  view: TraceView;
}

/** In milliseconds: recording takes longer than matching, and somebody asked for it. */
const TIME_LIMIT = 30_000;

// The page itself would stand still for half a second over a million events.
const startViewWorker = () =>
  new Worker(new URL("./trace/trace-view-worker.ts", import.meta.url), { type: "module" });

/** Lets the engine run the pattern over the text and note what it does. */
export async function recordTrace(
  { testString, ...pattern }: DebuggerRequest,
  debugEventLimit: number,
  signal: AbortSignal,
): Promise<WorkerRunOutcome<RecordedTrace | null>> {
  const options = { signal, timeoutMs: TIME_LIMIT };
  const runner = createMatchRunner();
  const viewBuilder = new WorkerClient<TraceViewRequest, null, TraceView>(startViewWorker);
  // While the engine records.
  viewBuilder.load();
  try {
    const workerOptions = {
      flavor: "pcre2",
      isDebugging: true,
      calculateSteps: false,
      debugEventLimit,
      debugRecordCaptures: true,
    } as const;
    const run = await runner.runMatch({ ...pattern, testString }, { ...options, workerOptions });
    if (run.status !== "success") return run;
    const { debugTrace: trace } = run.data;
    if (!trace?.events.length) return { status: "success", data: null };
    const built = await viewBuilder.run({ ...pattern, trace }, { ...options, workerOptions: null });
    return built.status === "success"
      ? { status: "success", data: { trace, view: built.data } }
      : built;
  } finally {
    runner.dispose();
    viewBuilder.dispose();
  }
}
