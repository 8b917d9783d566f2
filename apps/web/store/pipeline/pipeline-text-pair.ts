import { createPageValue, usePageValue } from "../../page/index.ts";
import { pipelineOutputs } from "./pipeline-outputs.ts";

/** The texts that the selected layer is shown with; a text is null while it is not loaded. */
export interface PipelineTextPair {
  inputKey: string | null;
  outputKey: string | null;
  input: string | null;
  output: string | null;
}

const emptyPair: PipelineTextPair = { inputKey: null, outputKey: null, input: null, output: null };

const currentPair = createPageValue(emptyPair);

/** Shows other texts, or none. */
export function setPipelineTextPair(pair: PipelineTextPair | null): void {
  currentPair.set(pair ?? emptyPair);
}

/** The texts that are shown, live. */
export function usePipelineTextPair(): PipelineTextPair {
  return usePageValue(currentPair);
}

/** The text of an output if it need not be unpacked first. */
export function getPipelineText(outputKey: string | null): string | null {
  if (outputKey === null) return null;
  const kept = pipelineOutputs.get(outputKey);
  if (typeof kept === "string") return kept;
  const pair = currentPair.get();
  if (outputKey === pair.inputKey && pair.input !== null) return pair.input;
  return outputKey === pair.outputKey ? pair.output : null;
}

/** A pair with the texts that need no loading. */
export function createPipelineTextPair(
  inputKey: string | null,
  outputKey: string | null,
): PipelineTextPair {
  return {
    inputKey,
    outputKey,
    input: getPipelineText(inputKey),
    output: getPipelineText(outputKey),
  };
}
