import type { TextPipelineState } from "./pipeline-state.ts";

/** A text between layers: as it is while it is short, else in bytes, which need not be copied. */
export type PipelineText = string | PipelineTextBytes;

export interface PipelineTextBytes {
  /** UTF-8 cannot carry a lone surrogate. Text in UTF-16 has the machine's order of bytes. */
  encoding: "utf-8" | "utf-16";
  bytes: Uint8Array<ArrayBuffer>;
  /** The bytes are a gzip stream. */
  isCompressed: boolean;
}

/** The layers' outputs by their keys. They can be large, so the store holds only the keys. */
export const pipelineOutputs = new Map<string, PipelineText>();

/** Lets go of every output that no result names any more. */
export function prunePipelineOutputs(results: TextPipelineState["results"]): void {
  const inUse = new Set(Object.values(results).map((result) => result.outputKey));
  for (const key of pipelineOutputs.keys()) {
    if (!inUse.has(key)) pipelineOutputs.delete(key);
  }
}
