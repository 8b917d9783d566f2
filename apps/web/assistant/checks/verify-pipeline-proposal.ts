import { diff } from "@codemirror/merge";
import type { PipelineLayer } from "@sievelab/schemas";
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { LayerRunner, unpackText } from "../../pipeline/index.ts";
import type { LayerError, PipelineText } from "../../store/pipeline/index.ts";
import type { OutputDifference, PipelineProposalCheck } from "./check-records.ts";

/** How long all layers together may take, in milliseconds, and how long a single one. */
const CHECK_LIMIT = 30_000;
const RUN_LIMIT = 2000;

/** In UTF-16 code units. */
const LONGEST_OUTPUT = 100 * 2 ** 20;

/** How long the search for the first difference may take, in milliseconds. */
const COMPARISON_LIMIT = 200;

interface PipelineToCheck {
  layers: readonly PipelineLayer[];
  input: string;
  /** The service knows the whole input already. */
  canShareOutput: boolean;
  expectedOutput: string | null;
  /** The layer whose output is compared; the last one without a key. */
  outputLayerKey: string | null;
  timeoutMs: number;
  signal: AbortSignal;
}

const failures: Partial<Record<LayerError["type"], PipelineProposalCheck["failure"]>> = {
  "regex-error": "regex",
  "substitution-error": "substitution",
};

/**
 * Runs a proposed pipeline over the user's own input. What goes wrong stands in the result; only a check
 * that is given up rejects.
 */
export async function verifyPipelineProposal(
  proposal: PipelineToCheck,
): Promise<PipelineProposalCheck> {
  const { layers, input, outputLayerKey, timeoutMs, signal } = proposal;
  const check: PipelineProposalCheck = {
    status: "complete",
    completedLayers: 0,
    totalLayers: layers.length,
    failedLayerKey: null,
    failure: null,
    matchesExpectedOutput: null,
  };
  const fail = (failedLayerKey: string, failure: PipelineProposalCheck["failure"]) => {
    Object.assign(check, { status: "error", failedLayerKey, failure });
    return check;
  };

  const deadline = AbortSignal.timeout(CHECK_LIMIT);
  const options = {
    signal: AbortSignal.any([signal, deadline]),
    timeoutMs: Math.min(timeoutMs, RUN_LIMIT),
  };
  const runner = new LayerRunner();
  let text: PipelineText = input;
  let compared: PipelineText | null = outputLayerKey === null ? input : null;
  try {
    for (const layer of layers) {
      if (!layer.disabled) {
        const outcome = await runner.run(text, layer, options);
        signal.throwIfAborted();
        if (deadline.aborted) return fail(layer.key, "limit");
        if (outcome.status === "aborted") return fail(layer.key, "execution");
        if (outcome.status === "error") {
          return fail(layer.key, failures[outcome.error.type] ?? "execution");
        }
        if (outcome.data.metrics.characters > LONGEST_OUTPUT) return fail(layer.key, "limit");
        text = outcome.data.output;
      }
      check.completedLayers += 1;
      if (outputLayerKey === null || layer.key === outputLayerKey) compared = text;
    }
  } finally {
    runner.dispose();
  }
  const output = compared === null ? null : await unpackText(compared);
  signal.throwIfAborted();
  return { ...check, ...compareOutput(proposal, output) };
}

/** Holds the output against what was expected. */
function compareOutput(
  { expectedOutput, canShareOutput }: PipelineToCheck,
  output: string | null,
): Pick<PipelineProposalCheck, "matchesExpectedOutput" | "difference"> {
  if (expectedOutput === null) return { matchesExpectedOutput: null };
  if (output === expectedOutput) return { matchesExpectedOutput: true };
  const difference = canShareOutput && output !== null && findDifference(expectedOutput, output);
  return { matchesExpectedOutput: false, ...(difference && { difference }) };
}

function findDifference(expected: string, actual: string): OutputDifference | null {
  // What is longer than expected differs where the expected text ends, at the latest.
  const start = actual.slice(0, expected.length + 1);
  const [change] = diff(expected, start, { timeout: COMPARISON_LIMIT });
  if (!change) return null;
  const { fromA, toA, fromB, toB } = change;
  const length = ASSISTANT_LIMITS.verificationExcerptLength;
  return {
    expectedStart: fromA,
    expectedEnd: toA,
    actualStart: fromB,
    actualEnd: toB,
    expected: expected.slice(fromA, Math.min(toA, fromA + length)),
    actual: start.slice(fromB, Math.min(toB, fromB + length)),
    expectedLength: expected.length,
    actualLength: actual.length,
  };
}
