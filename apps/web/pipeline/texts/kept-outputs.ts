import { WorkerClient } from "@sievelab/worker-client";
import { createRandomKey } from "../../page/index.ts";
import {
  type PipelineText,
  type PipelineTextBytes,
  pipelineOutputs,
} from "../../store/pipeline/index.ts";

/** In milliseconds, for one text. */
const COMPRESSION_LIMIT = 60_000;

/** Keeps a layer's output for the views and the next run, and gives its key. */
export function keepOutput(text: PipelineText): string {
  const key = createRandomKey();
  pipelineOutputs.set(key, text);
  void compressOutputs();
  return key;
}

let isCompressing = false;

/** Compresses the long outputs one after another, while the run that makes them goes on. */
async function compressOutputs(): Promise<void> {
  if (isCompressing || !findLooseOutput()) return;
  isCompressing = true;
  const client = new WorkerClient<PipelineTextBytes, null, PipelineTextBytes>(
    () => new Worker(new URL("./compression-worker.ts", import.meta.url), { type: "module" }),
  );
  const { signal } = new AbortController();
  const options = { signal, timeoutMs: COMPRESSION_LIMIT, workerOptions: null };
  for (let next = findLooseOutput(); next; next = findLooseOutput()) {
    const [key, text] = next;
    const outcome = await client.run(text, options);
    // What cannot be compressed stays as it is.
    if (outcome.status !== "success") break;
    if (pipelineOutputs.get(key) === text) pipelineOutputs.set(key, outcome.data);
  }
  client.dispose();
  isCompressing = false;
}

function findLooseOutput(): [key: string, text: PipelineTextBytes] | null {
  for (const [key, text] of pipelineOutputs) {
    if (typeof text !== "string" && !text.isCompressed) return [key, text];
  }
  return null;
}
