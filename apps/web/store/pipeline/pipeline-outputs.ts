import type { TextPipelineState } from "./pipeline-state.ts";

/** A compressed text: one byte of flags, then a gzip stream. */
export type PipelineOutputBlob = Uint8Array<ArrayBuffer>;

/** The layers' outputs by their keys. They can be large, so the store holds only the keys. */
export const pipelineOutputBlobs = new Map<string, PipelineOutputBlob>();

/** Lets go of every output that no result names any more. */
export function prunePipelineOutputs(results: TextPipelineState["results"]): void {
  const inUse = new Set(Object.values(results).map((result) => result.outputKey));
  for (const key of pipelineOutputBlobs.keys()) {
    if (!inUse.has(key)) pipelineOutputBlobs.delete(key);
  }
}
