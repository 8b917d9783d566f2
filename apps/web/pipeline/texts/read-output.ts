import { t } from "@sievelab/translations";
import { WorkerClient } from "@sievelab/worker-client";
import {
  getPipelineText,
  layerDataFailed,
  type PipelineTextBytes,
  pipelineOutputs,
} from "../../store/pipeline/index.ts";
import { unpackText } from "./pipeline-text.ts";

/** In milliseconds. */
const UNPACKING_LIMIT = 60_000;

/** Reads a kept output. Rejects when that is given up or cannot be done. */
export async function readOutput(
  outputKey: string,
  signal = new AbortController().signal,
): Promise<string> {
  const kept = getPipelineText(outputKey) ?? pipelineOutputs.get(outputKey);
  if (kept === undefined) throw new Error("The output is not there any more");
  if (typeof kept === "string" || !kept.isCompressed) return unpackText(kept);
  const client = new WorkerClient<PipelineTextBytes, null, string>(
    () => new Worker(new URL("./unpacking-worker.ts", import.meta.url), { type: "module" }),
  );
  const options = { signal, timeoutMs: UNPACKING_LIMIT, workerOptions: null };
  const outcome = await client.run(kept, options);
  client.dispose();
  if (outcome.status !== "success") throw new Error(`The output was not read: ${outcome.status}`);
  return outcome.data;
}

/** Tells the store of outputs that could not be read, so that the next run makes them anew. */
export const outputsLost = (outputKeys: string[]) =>
  layerDataFailed({
    outputKeys,
    message: t("Unable to load layer data. Run the pipeline again."),
  });
