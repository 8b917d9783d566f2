import { openEngine } from "@sievelab/engines/open-engine";
import { describeEngineError, warmUp } from "@sievelab/engines/serve-engine";
import { REGEX_FLAVORS } from "@sievelab/regex-parser";
import type { PipelineLayer } from "@sievelab/schemas";
import { serveRuns } from "@sievelab/worker-client";
import type { LayerEffect, PipelineText, TextMetrics } from "../../store/pipeline/index.ts";
import { applyLayer } from "../operations/apply-layer.ts";
import { measureText } from "../operations/text-lines.ts";
import { packText, unpackText } from "../texts/pipeline-text.ts";

export interface LayerRequest {
  layer: PipelineLayer;
  /** Null for the output of the request before, which is still here. */
  input: PipelineText | null;
}

export interface LayerReply {
  /** Null when the layer has changed nothing. */
  output: PipelineText | null;
  effect: LayerEffect | null;
  /** Of the output. */
  metrics: TextMetrics;
  /** In milliseconds. */
  time: number;
}

/** The worker's name is the flavour of its engine; text layers run in a worker without one, too. */
const flavor = REGEX_FLAVORS.find((known) => known === self.name);
const engine = flavor ? await openEngine(flavor) : null;
if (engine) warmUp(engine);

let text = "";

serveRuns(async ({ layer, input }: LayerRequest) => {
  const startTime = performance.now();
  if (input !== null) text = await unpackText(input);
  const { output, effect } = applyLayer(text, layer, engine);
  const packed = output === text ? null : packText(output);
  // Engines write two bytes for every sign. Read anew, most texts take one, and half the time to sort.
  if (packed !== null) text = layer.type === "regex" ? await unpackText(packed) : output;
  const metrics = measureText(text);
  const time = performance.now() - startTime;
  const payload: LayerReply = { output: packed, effect, metrics, time };
  const transfer = packed === null || typeof packed === "string" ? [] : [packed.bytes.buffer];
  return { payload, transfer };
}, describeEngineError);
