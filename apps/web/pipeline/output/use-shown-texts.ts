import { useEffect, useLayoutEffect } from "react";
import { useAppDispatch } from "../../store/index.ts";
import { createPipelineTextPair, setPipelineTextPair } from "../../store/pipeline/index.ts";
import { outputsLost, readOutput } from "../texts/read-output.ts";

/** Keeps the two texts of the selected layer at hand while they are shown, and no others. */
export function useShownTexts(inputKey: string | null, outputKey: string | null): void {
  const dispatch = useAppDispatch();

  useLayoutEffect(() => {
    const leaving = new AbortController();
    const { signal } = leaving;
    let pair = createPipelineTextPair(inputKey, outputKey);
    setPipelineTextPair(pair);

    async function read(side: "input" | "output", key: string | null) {
      if (key === null || pair[side] !== null) return;
      try {
        const text = await readOutput(key, signal);
        if (signal.aborted) return;
        pair = { ...pair, [side]: text };
        setPipelineTextPair(pair);
      } catch {
        if (!signal.aborted) dispatch(outputsLost([key]));
      }
    }
    // One after the other: a layer that has changed nothing has one text on both sides.
    void read("input", inputKey).then(() => read("output", outputKey));
    return () => leaving.abort();
  }, [dispatch, inputKey, outputKey]);

  useEffect(() => () => setPipelineTextPair(null), []);
}
