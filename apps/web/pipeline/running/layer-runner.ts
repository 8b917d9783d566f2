import { parseRegex, parseReplacement, type RegexFlavor } from "@sievelab/regex-parser";
import type { PipelineLayer } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { WorkerClient, type WorkerRunOptions } from "@sievelab/worker-client";
import {
  type FailedRun,
  getEngineErrorMessage,
  getRegexParserOptions,
  getRunError,
} from "../../engines/index.ts";
import type {
  LayerError,
  LayerRunResult,
  PipelineText,
  RegexLayer,
} from "../../store/pipeline/index.ts";
import type { LayerReply, LayerRequest } from "./layer-worker.ts";

/** In milliseconds. Later a worker is ended if a long text has made it large. */
const LONGEST_IDLE = 10_000;

interface LayerWorker {
  client: WorkerClient<LayerRequest, null, LayerReply>;
  /** The text that the worker still has from its last run. */
  text: PipelineText | null;
}

/**
 * Runs layers over texts, one at a time. Each flavour has a worker with its engine, in which a text stays
 * for the next layer: it does not go through the page.
 */
export class LayerRunner {
  readonly #workers = new Map<RegexFlavor | null, LayerWorker>();
  #latest: LayerWorker | undefined;
  #isComputing = false;
  #idleTimer: ReturnType<typeof setTimeout> | undefined;

  async run(
    input: PipelineText,
    layer: PipelineLayer,
    { signal, timeoutMs }: Pick<WorkerRunOptions<unknown>, "signal" | "timeoutMs">,
  ): Promise<LayerRunResult> {
    const error = layer.type === "regex" ? findPatternError(layer) : null;
    if (error) return { status: "error", error };

    clearTimeout(this.#idleTimer);
    const worker = this.#chooseWorker(layer);
    const request = { layer, input: worker.text === input ? null : input };
    worker.text = null;
    const onStart = () => {
      this.#isComputing = true;
    };
    const options = { signal, timeoutMs, onStart, workerOptions: null };
    const outcome = await worker.client.run(request, options);
    // A run that was given up goes on in its worker.
    if (outcome.status !== "aborted") this.#isComputing = false;
    if (signal.aborted || outcome.status === "aborted") return { status: "aborted" };
    if (outcome.status !== "success") {
      return { status: "error", error: describeFailure(layer, outcome) };
    }
    const { output, ...facts } = outcome.data;
    worker.text = output ?? input;
    if ([input, worker.text].some((text) => typeof text !== "string")) {
      this.#idleTimer = setTimeout(() => this.dispose(), LONGEST_IDLE);
    }
    return { status: "success", data: { ...facts, output: worker.text } };
  }

  /** Ends a run that was given up. An engine that is only loading goes on, for the next run. */
  stop(): void {
    if (this.#isComputing) this.dispose();
  }

  /** Ends what is running, and lets go of the memory that engines and texts take. */
  dispose(): void {
    clearTimeout(this.#idleTimer);
    for (const { client } of this.#workers.values()) client.dispose();
    this.#workers.clear();
    this.#latest = undefined;
    this.#isComputing = false;
  }

  /** A text layer runs where the text is. */
  #chooseWorker(layer: PipelineLayer): LayerWorker {
    if (layer.type === "text" && this.#latest) return this.#latest;
    const flavor = layer.type === "regex" ? layer.flavor : null;
    const worker = this.#workers.get(flavor) ?? {
      client: new WorkerClient(() => startLayerWorker(flavor)),
      text: null,
    };
    this.#workers.set(flavor, worker);
    this.#latest = worker;
    return worker;
  }
}

const startLayerWorker = (flavor: RegexFlavor | null) =>
  new Worker(new URL("./layer-worker.ts", import.meta.url), {
    type: "module",
    name: flavor ?? "",
  });

/** Finds the error for which a layer need not run at all. */
function findPatternError(layer: RegexLayer): LayerError | null {
  const pattern = parseRegex(layer.regex, getRegexParserOptions(layer));
  if (layer.regex === "" || pattern.patternError) return { type: "regex-error" };
  if (layer.operation === "filter-lines") return null;
  const { patternError } = parseReplacement(layer.substitution, pattern);
  return patternError ? { type: "substitution-error" } : null;
}

function describeFailure(layer: PipelineLayer, run: FailedRun): LayerError {
  if (layer.type === "regex") return { type: "engine-error", error: getRunError(run) };
  const message =
    run.status === "timeout" ? t("Execution timed out") : getEngineErrorMessage(run.error);
  return { type: "text-error", message };
}
