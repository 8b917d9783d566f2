/*
 * Runs the comparison of two texts in a worker and gives its course as state: loading, then ready
 * or error. Each run has a client of its own, disposed once its outcome is there. New texts or an
 * unmount abort the run before them.
 */
import { WorkerClient } from "@sievelab/worker-client";
import { useEffect, useState } from "react";
import type { TextComparison } from "./compare-texts.ts";
import type { ComparisonRequest } from "./comparison-worker.ts";

/** In milliseconds. */
const COMPARISON_LIMIT = 10_000;

export type ComparisonState =
  { status: "loading" } | { status: "error" } | { status: "ready"; comparison: TextComparison };

/** Compares two texts beside the page, again whenever one of them changes. */
export function useComparison(input: string, output: string): ComparisonState {
  const [state, setState] = useState<ComparisonState>({ status: "loading" });
  useEffect(() => {
    // After a change of texts the state still holds the earlier result, which would otherwise stay
    // on show until the new run ends.
    setState({ status: "loading" });
    const leaving = new AbortController();
    const client = new WorkerClient<ComparisonRequest, null, TextComparison>(
      () => new Worker(new URL("./comparison-worker.ts", import.meta.url), { type: "module" }),
    );
    const options = {
      signal: leaving.signal,
      timeoutMs: COMPARISON_LIMIT,
      workerOptions: null,
    };
    client.run({ input, output }, options).then((outcome) => {
      client.dispose();
      // An aborted run belongs to texts that were replaced or to a component that is gone. It must
      // leave the state alone, which by now is that of a newer run.
      if (outcome.status === "aborted") return;
      if (outcome.status === "success") setState({ status: "ready", comparison: outcome.data });
      else {
        console.warn("Unable to compare pipeline layer", outcome);
        setState({ status: "error" });
      }
    });
    return () => leaving.abort();
  }, [input, output]);
  return state;
}
